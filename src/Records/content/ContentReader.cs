using System.Collections.Concurrent;
using System.Reflection;

/// <summary>
/// Reads all content files below a folder and lists every mistake in them. Records are made first and filled
/// afterwards, so they may refer to each other in circles. It needs no running game, so it can work while the window
/// opens.
/// </summary>
public sealed partial class ContentReader
{
    readonly string _folder;
    readonly IReadOnlyList<Assembly> _assemblies;
    readonly IReadOnlyList<IContentFormat> _formats;
    readonly Dictionary<string, Type> _folders = [];
    readonly ConcurrentDictionary<Type, ContentShape> _shapes = new();
    readonly Dictionary<Type, Func<string, object?>> _elsewhere = [];
    Content? _content;
    List<ContentFile> _files = [];

    /// <summary>Only classes of these assemblies can be named in files.</summary>
    public ContentReader(string folder, IReadOnlyList<Assembly> classes, params IReadOnlyList<IContentFormat> formats)
    {
        _folder = folder;
        _assemblies = classes;
        _formats = formats;
    }

    ContentClasses Classes => field ??= FindClasses();

    /// <summary>
    /// Skips fields that the classes lack. They are for another program that reads the same files with more classes,
    /// and that checks them.
    /// </summary>
    public bool SkipsUnknown { get; init; }

    /// <summary>
    /// Whether the same files were found to be right before. Then nothing is checked or read ahead of its use, and
    /// neither <see cref="ReadAgain"/> nor <see cref="FindAll{T}"/> can be called. It is a task since finding that out
    /// takes time, too.
    /// </summary>
    public Task<bool> IsChecked { get; init; } = Task.FromResult(false);

    /// <summary>
    /// Fields of type T name something that lies elsewhere, such as a baked picture. Asked by several threads at once.
    /// </summary>
    public ContentReader Names<T>(Func<string, T?> find)
        where T : class
    {
        _elsewhere[typeof(T)] = find;
        return this;
    }

    /// <summary>Wrong content never throws: it ends up in <see cref="Content.Mistakes"/>.</summary>
    public Content Read()
    {
        Task<List<ContentFile>> found = Task.Run(FindFiles);
        ContentClasses classes = Classes;
        List<ContentFile> files = found.GetAwaiter().GetResult();
        bool isChecked = IsChecked.GetAwaiter().GetResult();
        if (SkipsUnknown)
            files.RemoveAll(file => Owner(file.Path) is null);
        // Without a check, only records are parsed now. The rest waits for its first use.
        Parallel.ForEach(files, file =>
        {
            if (!isChecked || Owner(file.Path) is not null)
                file.Parse();
        });

        var content = new Content(_folder, classes.InFolders, _formats, _elsewhere);
        ContentSurroundings all = Around(content, isChecked);
        files.RemoveAll(file => !Begin(file, all));
        Fill(files, isChecked);
        foreach (ContentFile file in files)
            file.Complete();
        if (isChecked)
            return content;

        bool allIsRight = files.TrueForAll(file => file.Mistakes.Count == 0);
        foreach (ContentFile file in files)
            file.RunChecks(allIsRight);
        content.Mistakes = [.. files.SelectMany(file => file.Mistakes.OrderBy(mistake => mistake.Line))];
        content.Warnings = [.. files.SelectMany(file => file.Warnings.OrderBy(warning => warning.Line))];
        (_content, _files) = (content, files);
        return content;
    }

    /// <summary>
    /// Each record of that class which checks itself, also inside of others, with its file and line. The content must
    /// have been read with all checks.
    /// </summary>
    public IEnumerable<(T Record, string Path, int Line)> FindAll<T>()
        where T : IChecked
    {
        _ = Whole;
        return _files.SelectMany(static file => file.Checked<T>());
    }

    /// <summary>What was read with all checks, whose files are still known.</summary>
    Content Whole =>
        _content ?? throw new InvalidOperationException("The content must be read as a whole first, with all checks.");

    ContentSurroundings Around(Content content, bool isChecked) =>
        new(content, Classes, _shapes, SkipsUnknown, isChecked);

    /// <summary>Fills all records and the things of all formats, on all cores.</summary>
    void Fill(List<ContentFile> files, bool isChecked)
    {
        var work = new List<Action>();
        // A file is filled by one thread, since it gathers its own mistakes.
        foreach (IContentFormat format in _formats)
        {
            List<ContentFile> its = files.FindAll(file => file.Format == format);
            work.Add(() =>
            {
                foreach (ContentFile file in its)
                    file.FillRecords();
                format.Fill(isChecked ? its : its.FindAll(file => file.Root is not null));
            });
        }
        foreach (ContentFile file in files)
            if (file.Format is null)
                work.Add(file.FillRecords);
        Parallel.ForEach(work, fill => fill());
    }

    ContentClasses FindClasses()
    {
        var classes = new ContentClasses(_assemblies);
        foreach (Type type in classes.InFolders)
        foreach (string path in FolderOf(type).Paths)
            if (!_folders.TryAdd(path, type))
                throw new InvalidOperationException(
                    $"Both {type.Name} and {_folders[path].Name} want the folder {path}."
                );
        return classes;
    }

    List<ContentFile> FindFiles()
    {
        var files = new List<ContentFile>();
        foreach (string full in Directory.GetFiles(_folder, "*", SearchOption.AllDirectories))
        {
            string path = Path.GetRelativePath(_folder, full).Replace('\\', '/');
            if (IsContent(path) && !LeadsNowhere(full))
                files.Add(new ContentFile(_folder, path, FormatOf(path)));
        }
        files.Sort((a, b) => string.CompareOrdinal(a.Path, b.Path));
        return files;
    }

    /// <summary>Translations are read when they are needed.</summary>
    bool IsContent(string path) =>
        (FormatOf(path) is not null || path.EndsWith(".json", StringComparison.Ordinal))
        && !IsHidden(path)
        && !Translations.Holds(path);

    /// <summary>Editors leave copies and whole folders behind, with a dot before their names.</summary>
    /// <param name="path">Below the content folder, with slashes.</param>
    internal static bool IsHidden(string path) => path.StartsWith('.') || path.Contains("/.", StringComparison.Ordinal);

    static bool LeadsNowhere(string path)
    {
        try
        {
            return File.ResolveLinkTarget(path, returnFinalTarget: true) is { Exists: false };
        }
        catch (IOException)
        {
            // A ring of links.
            return true;
        }
    }

    IContentFormat? FormatOf(string path)
    {
        foreach (IContentFormat format in _formats)
            if (path.EndsWith(format.Ending, StringComparison.Ordinal))
                return format;
        return null;
    }

    /// <summary>
    /// Makes the things that the file holds, still empty. False for a file that belongs to none of our classes.
    /// </summary>
    bool Begin(ContentFile file, ContentSurroundings all)
    {
        Type? type = file.Format?.Type ?? Owner(file.Path);
        if (type is null)
            return false;
        file.Join(all);
        if (file.Format is { } format)
        {
            file.Thing = format.Begin(file.Name);
            file.Add(type, file.Name, file.Thing);
            if (Owner(file.Path) is { } listed)
                file.AddEntry(listed, format);
        }
        else if (file.Root is not { } root)
            return true;
        else if (!FolderOf(type).Many)
            file.AddRecord(type, file.Name, root);
        else if (root.Kind == ContentKind.Object)
            foreach (ContentNode part in root.Parts)
                file.AddRecord(type, part.Name, part);
        else
            file.Mistake(root, $"expected an object with a {type.Name} for each name, found {root}");
        return true;
    }

    /// <summary>
    /// The class whose records lie in this folder, or in the nearest one above that belongs to a class.
    /// </summary>
    Type? Owner(string path)
    {
        for (int end = path.LastIndexOf('/'); end > 0; end = path.LastIndexOf('/', end - 1))
            if (_folders.TryGetValue(path[..end], out Type? found))
                return found;
        return null;
    }

    // The classes were found by this very attribute.
    static FolderAttribute FolderOf(Type type) => type.GetCustomAttribute<FolderAttribute>()!;
}
