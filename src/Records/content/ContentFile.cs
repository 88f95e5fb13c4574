using System.Buffers;

/// <summary>One file while it is read: fills objects from its nodes and gathers its mistakes.</summary>
public sealed partial class ContentFile
{
    readonly List<ContentMistake> _mistakes = [],
        _warnings = [];
    readonly List<(object Record, ContentNode Node)> _records = [];
    readonly List<(IChecked Record, ContentNode Node)> _checked = [];
    readonly List<ICompleted> _incomplete = [];
    readonly string _folder;
    ContentNode? _root;

    /// <summary>Set by <see cref="Join"/>, which comes before anything is filled.</summary>
    ContentSurroundings _all = null!;
    bool _isParsed;

    internal ContentFile(string folder, string path, IContentFormat? format)
    {
        _folder = folder;
        Path = path;
        Format = format;
    }

    /// <summary>The file's path below the content folder, with slashes.</summary>
    public string Path { get; }

    /// <summary>The file's name without folder and ending.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);

    /// <summary>Null when the file could not be understood at all.</summary>
    public ContentNode? Root
    {
        get
        {
            if (!_isParsed)
                Parse();
            return _root;
        }
    }

    /// <summary>What the whole file describes, such as a template, where it doesn't hold records.</summary>
    public object? Thing { get; internal set; }

    internal IContentFormat? Format { get; }
    public IReadOnlyList<ContentMistake> Mistakes => _mistakes;
    internal IReadOnlyList<ContentMistake> Warnings => _warnings;

    public void Mistake(ContentNode at, string text) => Mistake(at.Line, text);

    public ContentShape Shape(Type type) => _all.Shapes.GetOrAdd(type, static type => new ContentShape(type));

    /// <summary>
    /// Finds one of our own classes by its plain name. A null isn't told as a mistake: only the caller knows what else
    /// the name may mean.
    /// </summary>
    public Type? FindClass(string name, Type expected, out string problem) =>
        _all.Classes.Find(name, expected, out problem);

    /// <summary>The thing of that class and name; null when there is none.</summary>
    public object? Find(Type type, string name) => _all.Content.Find(type, name);

    /// <summary>A thing's own check needs the others filled, so it runs once all files are read.</summary>
    public void CheckLater(object thing, ContentNode node)
    {
        if (thing is ICompleted unfinished)
            _incomplete.Add(unfinished);
        if (!_all.IsChecked && thing is IChecked record)
            _checked.Add((record, node));
    }

    /// <summary>
    /// A new, empty object of the class that the node names by its kind or tag, or else of the expected one.
    /// </summary>
    public object? Make(ContentNode node, Type expected)
    {
        Type? type = expected;
        if (!node.HasFields)
            return Wrong(node, $"an object with the fields of {expected.Name}");
        if (node.Part("kind") is { IsText: true } kind && Shape(expected).Find("kind") is null)
        {
            type = FindClass(kind.Text, expected, out string problem);
            if (type is null)
                return Failed(kind, problem);
        }
        else if (node.Kind == ContentKind.Tag && FindClass(node.Name, expected, out _) is { } named)
            type = named;
        else if (type.IsAbstract)
            return Failed(node, $"expected \"kind\" with the name of a class, since {type.Name} stands for several");
        try
        {
            return Activator.CreateInstance(type, true);
        }
        catch (Exception problem)
            when (problem is MissingMethodException or System.Reflection.TargetInvocationException)
        {
            return Failed(node, $"a {type.Name} can't be made: {(problem.InnerException ?? problem).Message}");
        }
    }

    internal IEnumerable<T> All<T>()
        where T : class => _all.Content.All<T>();

    /// <summary>Sets the fields that stand in the file and reports unknown and missing ones.</summary>
    public void Fill(object record, ContentNode node)
    {
        ContentShape shape = Shape(record.GetType());
        Span<bool> found = stackalloc bool[shape.Fields.Length];
        foreach (ContentNode part in node.Parts)
        {
            if (shape.Find(part.Name) is not { } field)
            {
                if (part.Name != "kind" && !_all.SkipsUnknown)
                    Mistake(part, Unknown(part.Name, shape));
                continue;
            }
            if (found[field.Place])
                Mistake(part, $"{part.Name} stands twice in this {shape.Type.Name}");
            found[field.Place] = true;
            if (Value(part, field.Type) is { } value)
                field.Info.SetValue(record, value);
        }
        foreach (ContentField field in shape.Fields)
            if (field.IsRequired && !found[field.Place])
                Mistake(node, $"{shape.Type.Name} needs {field.Name} ({Describe(field.Type)})");
        CheckLater(record, node);
    }

    public static string Unknown(string name, ContentShape shape) =>
        $"{shape.Type.Name} has no field \"{name}\"; it has "
        + $"{(shape.Fields.IsEmpty ? "none" : string.Join(", ", shape.Fields.Select(field => field.Name)))}";

    internal IEnumerable<(T Record, string Path, int Line)> Checked<T>()
    {
        foreach ((IChecked record, ContentNode node) in _checked)
            if (record is T found)
                yield return (found, Path, node.Line);
    }

    internal void Parse()
    {
        _isParsed = true;
        // Thousands of files are read at the start, and none is kept.
        string place = System.IO.Path.Combine(_folder, Path);
        using FileStream file = File.Open(place, new FileStreamOptions { BufferSize = 0 });
        int length = (int)file.Length;
        byte[] room = ArrayPool<byte>.Shared.Rent(length);
        try
        {
            file.ReadExactly(room, 0, length);
            Parse(room.AsSpan(0, length));
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(room);
        }
    }

    void Parse(ReadOnlySpan<byte> bytes)
    {
        // Recipes for sounds begin with a comment. No record stands in them, and each would cost an exception at every
        // start.
        if (Format is null && bytes is [(byte)'/', ..])
        {
            Mistake(1, "no proper JSON: it begins with a comment");
            return;
        }
        try
        {
            _root = Path.EndsWith(".json", StringComparison.Ordinal) ? JsonNodes.Parse(bytes) : XmlNodes.Parse(bytes);
        }
        catch (ContentSyntaxException problem)
        {
            Mistake(problem.Line, problem.Message);
        }
    }

    /// <summary>Makes the file a part of the content that is being read.</summary>
    internal void Join(ContentSurroundings all) => _all = all;

    /// <summary>Call it before the file is filled again because another one has changed.</summary>
    internal void Forget()
    {
        _mistakes.Clear();
        _warnings.Clear();
        _checked.Clear();
        _incomplete.Clear();
    }

    internal void AddRecord(Type type, string name, ContentNode node)
    {
        if ((ContentRecord?)Make(node, type) is not { } record)
            return;
        record.Name = name;
        _records.Add((record, node));
        Add(type, name, record, node);
    }

    internal void Add(Type type, string name, object thing, ContentNode? node = null)
    {
        if (!_all.Content.ListOf(type).TryAdd(name, thing))
            Mistake(node?.Line ?? 1, $"there is another {type.Name} \"{name}\"; names are given once");
    }

    internal void FillRecords()
    {
        foreach ((object record, ContentNode node) in _records)
            Fill(record, node);
    }

    internal void Complete()
    {
        // A half-filled record could fail here, and with mistakes the game doesn't start anyway.
        if (_mistakes.Count > 0)
            return;
        foreach (ICompleted record in _incomplete)
            record.Complete();
    }

    /// <summary>Half-filled records are not asked, or they would report what follows from the first mistake.</summary>
    internal void RunChecks(bool allIsRight)
    {
        if (_mistakes.Count > 0)
            return;
        foreach ((IChecked record, ContentNode node) in _checked)
            try
            {
                record.Check(new(this, node));
            }
            catch (Exception problem)
            {
                // With mistakes elsewhere, it may only have met a half-filled neighbour.
                if (allIsRight)
                    Mistake(node, $"the check of {record.GetType().Name} failed: {problem.Message}");
            }
    }

    internal void Mistake(int line, string text)
    {
        // What an entry shares with its component is read twice.
        if (!_mistakes.Contains(new(Path, line, text)))
            _mistakes.Add(new(Path, line, text));
    }

    internal void Warn(ContentNode at, string text) => _warnings.Add(new(Path, at.Line, text));

    object? Wrong(ContentNode node, string expected) =>
        Failed(node, $"{(node.Name == "" ? "" : node.Name + ": ")}expected {expected}, found {node}");

    object? Failed(ContentNode node, string text)
    {
        Mistake(node, text);
        return null;
    }
}
