public enum ContentKind
{
    Object,
    List,
    Text,
    Number,
    Word,
    Tag,
    Attribute,
}

/// <summary>
/// One piece of a JSON or XML file with its line: an object with named parts, a list, or a value as it was written.
/// </summary>
public sealed class ContentNode(ContentKind kind, int line, string name, string text = "")
{
    List<ContentNode>? _parts;

    public ContentKind Kind => kind;
    public int Line => line;

    /// <summary>The key, tag or attribute; "" inside a list.</summary>
    public string Name => name;

    public string Text => text;

    /// <summary>Of a tag: its attributes, then the tags inside. Most nodes have none.</summary>
    public List<ContentNode> Parts => _parts ??= [];

    public bool IsText => kind is ContentKind.Text or ContentKind.Attribute;
    public bool HasFields => kind is ContentKind.Object or ContentKind.Tag;

    public ContentNode? Part(string wanted)
    {
        // By hand: asked so often at the start that a query would leave 3 MB behind.
        if (_parts is not null)
            foreach (ContentNode part in _parts)
                if (part.Name == wanted)
                    return part;
        return null;
    }

    public override string ToString() =>
        kind switch
        {
            ContentKind.Object => "an object",
            ContentKind.List => "a list",
            ContentKind.Tag => $"<{name}>",
            ContentKind.Text or ContentKind.Attribute => $"\"{text}\"",
            _ => text,
        };
}
