using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// Reads all content files below a folder and lists every mistake in them. Records are made first and filled afterwards, so
/// they may refer to each other in circles.
/// </summary>
public sealed class ContentReader
{
    readonly string _folder;
    readonly IReadOnlyList<IContentFormat> _formats;
    readonly ContentClasses _classes;
    readonly Dictionary<string, (Type Type, bool Many)> _folders = [];
    readonly ConcurrentDictionary<Type, ContentShape> _shapes = new();

    /// <summary>Only classes of these assemblies can be named in files.</summary>
    public ContentReader(string folder, IEnumerable<Assembly> classes, params IReadOnlyList<IContentFormat> formats)
    {
        (_folder, _formats, _classes) = (folder, formats, new ContentClasses(classes));
        foreach (Type type in _classes.InFolders)
        {
            FolderAttribute place = type.GetCustomAttribute<FolderAttribute>()!; // That is how they were found.
            if (!_folders.TryAdd(place.Path, (type, place.Many)))
                throw new InvalidOperationException($"Both {type.Name} and {_folders[place.Path].Type.Name} want the folder {place.Path}.");
        }
    }

    /// <summary>Wrong content never throws: it ends up in <see cref="Content.Mistakes"/>.</summary>
    public Content Read()
    {
        var content = new Content(_classes.InFolders.Concat(_formats.Select(format => format.Type)));
        (ContentFile File, IContentFormat? Format, Type? Type, bool Many)[] files = [.. Files(content)];
        Parallel.ForEach(files, file => file.File.Parse(File.ReadAllBytes(Path.Combine(_folder, file.File.Path))));

        var records = new List<(ContentFile File, object Record, ContentNode Node)>();
        var others = _formats.ToDictionary(format => format, _ => new List<(ContentFile, object)>());
        foreach ((ContentFile file, IContentFormat? format, Type? type, bool many) in files)
        {
            if (format is not null)
            {
                object thing = format.Begin(file.Name);
                Add(content, file, format.Type, file.Name, thing, file.Root);
                if (file.Root is not null) others[format].Add((file, thing));
            }
            else if (type is not null && file.Root is { } root)
                foreach ((string name, ContentNode node) in many ? Catalog(file, root) : [(file.Name, root)])
                {
                    if (file.Make(node, type) is not { } record) continue;
                    if (record is ContentRecord named) named.Name = name;
                    Add(content, file, type, name, record, node);
                    records.Add((file, record, node));
                }
        }

        // A file is filled by one thread, since it gathers its own mistakes.
        IEnumerable<Action> work = others.Select(other => (Action)(() => other.Key.Fill(other.Value)))
            .Concat(records.GroupBy(record => record.File).Select(group => (Action)(() =>
            {
                foreach ((ContentFile file, object record, ContentNode node) in group) file.Fill(record, node);
            })));
        Parallel.ForEach(work, fill => fill());
        bool allIsRight = files.All(file => file.File.Mistakes.Count == 0);
        foreach ((ContentFile file, _, _, _) in files) file.RunChecks(allIsRight);
        content.Mistakes = [.. files.SelectMany(file => file.File.Mistakes.OrderBy(mistake => mistake.Line))];
        return content;
    }

    IEnumerable<(ContentFile, IContentFormat?, Type?, bool)> Files(Content content)
    {
        foreach (string path in Directory.EnumerateFiles(_folder, "*", SearchOption.AllDirectories).Select(path => Path.GetRelativePath(_folder, path).Replace('\\', '/')).Order(StringComparer.Ordinal))
        {
            IContentFormat? format = _formats.FirstOrDefault(format => path.EndsWith(format.Ending, StringComparison.Ordinal));
            (Type? type, bool many) = format is null && path.EndsWith(".json", StringComparison.Ordinal) ? Owner(path) : (null, false);
            if (format is not null || type is not null) yield return (new ContentFile(path, content, _classes, _shapes), format, type, many);
        }
    }

    /// <summary>The nearest folder above that a class has asked for.</summary>
    (Type?, bool) Owner(string path)
    {
        for (int end = path.LastIndexOf('/'); end > 0; end = path.LastIndexOf('/', end - 1))
            if (_folders.TryGetValue(path[..end], out (Type Type, bool Many) found)) return found;
        return (null, false);
    }

    static IEnumerable<(string Name, ContentNode Node)> Catalog(ContentFile file, ContentNode root)
    {
        if (root.Kind == ContentKind.Object) return root.Parts.Select(part => (part.Name, part));
        if (root.Kind == ContentKind.List) return root.Parts.Select((part, i) => ($"{file.Name} {i + 1}", part));
        file.Mistake(root, $"expected an object or a list, found {root}");
        return [];
    }

    static void Add(Content content, ContentFile file, Type type, string name, object thing, ContentNode? node)
    {
        if (!content.Of(type)!.TryAdd(name, thing)) // Every class with files has its list.
            file.Mistake(node?.Line ?? 1, $"there is another {type.Name} \"{name}\"; names are given once");
    }
}
