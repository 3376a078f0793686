import { dirname } from 'node:path'
import typescript from 'typescript'
import ts from 'typescript-eslint'

const root = dirname(import.meta.dirname)
const screens = { extension: '.vue', isMixedContent: true, scriptKind: typescript.ScriptKind.Deferred }
const { config } = typescript.readConfigFile(`${root}/tsconfig.json`, typescript.sys.readFile)
const project = typescript.parseJsonConfigFileContent(config, typescript.sys, root, {}, undefined, undefined, [screens])
const options = { ...project.options, allowNonTsExtensions: true }
const host = typescript.createCompilerHost(options)
const { readFile, getSourceFile } = host
host.readFile = name => (name.endsWith('.vue') ? (/<script[^>]*>(.*?)<\/script>/s.exec(readFile(name))?.[1] ?? '') : readFile(name))

const files = new Map()
host.getSourceFile = (name, ...rest) => {
  if (!files.has(name)) files.set(name, getSourceFile(name, ...rest))
  return files.get(name)
}

let program
/** Where this file stands as it is being read: an editor's text, or a script with its generic types, differs from the disk's. */
function programWith(name, code) {
  if (program?.getSourceFile(name)?.text === code) return program
  const known = program !== undefined
  if (known) files.set(name, typescript.createSourceFile(name, code, { languageVersion: options.target }))
  program = typescript.createProgram({ rootNames: [...new Set([...project.fileNames, name])], options, host, oldProgram: program })
  return known ? program : programWith(name, code)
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
