import { dirname } from 'node:path'
import typescript from 'typescript'
import ts from 'typescript-eslint'

const root = dirname(import.meta.dirname)
const vueFiles = { extension: '.vue', isMixedContent: true, scriptKind: typescript.ScriptKind.Deferred }
const { config } = typescript.readConfigFile(`${root}/tsconfig.json`, typescript.sys.readFile)
const project = typescript.parseJsonConfigFileContent(config, typescript.sys, root, {}, undefined, undefined, [
  vueFiles,
])
const options = { ...project.options, allowNonTsExtensions: true }

/** Returns the script of a component as Vue's parser passes it to the lint rules: with its generic type in front. */
function getScript(component) {
  const [, attributes = '', code = ''] = /<script([^>]*)>(.*?)<\/script>/s.exec(component) ?? []
  const [, type, limit = 'unknown'] = / generic="(\w+)(?: extends( [^"]+))?"/.exec(attributes) ?? []
  return type ? `type ${type} = ${limit};\n${code}` : code
}

const host = typescript.createCompilerHost(options)
const { readFile, getSourceFile } = host
host.readFile = name => (name.endsWith('.vue') ? getScript(readFile(name)) : readFile(name))
const files = new Map()
host.getSourceFile = (name, ...rest) => {
  if (!files.has(name)) files.set(name, getSourceFile(name, ...rest))
  return files.get(name)
}

let sharedProgram
/**
 * Returns a program that contains the file with the given code, which can differ from the stored file if an editor has
 * changed it.
 */
function getProgramWith(name, code) {
  sharedProgram ??= typescript.createProgram({ rootNames: project.fileNames, options, host })
  if (sharedProgram.getSourceFile(name)?.text === code) return sharedProgram
  const file = typescript.createSourceFile(name, code, { languageVersion: options.target })
  const changed = {
    ...host,
    getSourceFile: (other, ...rest) => (other === name ? file : host.getSourceFile(other, ...rest)),
  }
  return typescript.createProgram({
    rootNames: [...project.fileNames, name],
    options,
    host: changed,
    oldProgram: sharedProgram,
  })
}

/**
 * A parser for lint rules that need types. It creates one program for all files, with only the scripts of components.
 * The default parser would check the whole project again for each component.
 */
export const typedParser = {
  meta: { name: 'typed-parser' },
  parseForESLint: (code, { projectService, ...rest }) =>
    // expressions in templates are parsed without types
    ts.parser.parseForESLint(
      code,
      projectService ? { ...rest, programs: [getProgramWith(rest.filePath, code)] } : rest,
    ),
}
