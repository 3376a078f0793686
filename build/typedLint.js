import { dirname } from 'node:path'
import typescript from 'typescript'
import ts from 'typescript-eslint'

const root = dirname(import.meta.dirname)
const screens = { extension: '.vue', isMixedContent: true, scriptKind: typescript.ScriptKind.Deferred }
const { config } = typescript.readConfigFile(`${root}/tsconfig.json`, typescript.sys.readFile)
const project = typescript.parseJsonConfigFileContent(config, typescript.sys, root, {}, undefined, undefined, [screens])
const options = { ...project.options, allowNonTsExtensions: true }

/** A screen's script as Vue's parser hands it on: a generic type stands before it. */
function scriptOf(screen) {
  const [, attributes = '', code = ''] = /<script([^>]*)>(.*?)<\/script>/s.exec(screen) ?? []
  const [, type, limit = 'unknown'] = / generic="(\w+)(?: extends( [^"]+))?"/.exec(attributes) ?? []
  return type ? `type ${type} = ${limit};\n${code}` : code
}

const host = typescript.createCompilerHost(options)
const { readFile, getSourceFile } = host
host.readFile = name => (name.endsWith('.vue') ? scriptOf(readFile(name)) : readFile(name))
const files = new Map()
host.getSourceFile = (name, ...rest) => {
  if (!files.has(name)) files.set(name, getSourceFile(name, ...rest))
  return files.get(name)
}

let house
/** The program in which a file stands as it is being read: an editor's text differs from the disk's. */
function programWith(name, code) {
  house ??= typescript.createProgram({ rootNames: project.fileNames, options, host })
  if (house.getSourceFile(name)?.text === code) return house
  const file = typescript.createSourceFile(name, code, { languageVersion: options.target })
  const changed = { ...host, getSourceFile: (other, ...rest) => (other === name ? file : host.getSourceFile(other, ...rest)) }
  return typescript.createProgram({ rootNames: [...project.fileNames, name], options, host: changed, oldProgram: house })
}

/**
 * The parser for lint rules that need types. All files stand in one program, the screens as their script alone:
 * typed lint by itself checks the whole house anew for each screen.
 */
export const typedParser = {
  meta: { name: 'typed-parser' },
  parseForESLint: (code, { projectService, ...rest }) =>
    // parts of a template are read without types
    ts.parser.parseForESLint(code, projectService ? { ...rest, programs: [programWith(rest.filePath, code)] } : rest),
}
