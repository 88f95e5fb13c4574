/*
 * Reads an XML file in one pass over its decoded letters and builds a tree of tags. Parse skips to
 * the outermost tag; Tag takes its attributes, then calls itself for the tags inside until the
 * closing tag comes. They share the place _at and the line _line, and a step that may cross a line
 * break must go through Advance so that the two agree. The first mistake ends the reading with an
 * exception that carries the current line.
 */
using System.Buffers;
using System.Net;
using System.Text;

/// <summary>
/// An XML file as nodes that know their lines: tags, attributes and comments. Content uses nothing else of XML, and
/// every mistake is told in the words of this game.
/// </summary>
ref struct XmlNodes(ReadOnlySpan<char> text)
{
    readonly ReadOnlySpan<char> _text = text;
    int _at,
        _line = 1;

    public static ContentNode Parse(ReadOnlySpan<byte> bytes)
    {
        // UTF-8 never gives more letters than it has bytes, so this is long enough. The array can
        // go back to the pool at the end because the nodes hold strings of their own.
        char[] letters = ArrayPool<char>.Shared.Rent(bytes.Length);
        try
        {
            var nodes = new XmlNodes(letters.AsSpan(0, Encoding.UTF8.GetChars(bytes, letters)).TrimStart('\uFEFF'));
            nodes.SkipToTag();
            ContentNode root = nodes.Tag();
            nodes.SkipToTag();
            return nodes.IsAtEnd ? root : throw nodes.Wrong("expected the end of the file after its one outermost tag");
        }
        finally
        {
            ArrayPool<char>.Shared.Return(letters);
        }
    }

    readonly bool IsAtEnd => _at == _text.Length;

    ContentNode Tag()
    {
        if (!Take("<"))
            throw Wrong("expected a tag");
        var tag = new ContentNode(ContentKind.Tag, _line, Name());
        while (true)
        {
            SkipBlanks();
            if (Take("/>"))
                return tag;
            if (Take(">"))
                break;
            tag.Parts.Add(Attribute(tag));
        }
        while (true)
        {
            SkipToTag();
            // Must be tried before Tag, which would take the < of a closing tag and then miss a
            // name.
            if (Take("</"))
            {
                string name = Name();
                SkipBlanks();
                if (name != tag.Name || !Take(">"))
                    throw Wrong($"expected </{tag.Name}> for the tag in line {tag.Line}, found </{name}>");
                return tag;
            }
            if (IsAtEnd)
                throw Wrong($"expected </{tag.Name}> for the tag in line {tag.Line}, found the end of the file");
            tag.Parts.Add(Tag());
        }
    }

    ContentNode Attribute(ContentNode tag)
    {
        int line = _line;
        string name = Name();
        SkipBlanks();
        if (!Take("="))
            throw Wrong($"expected = after {name}");
        SkipBlanks();
        if (!Take("\""))
            throw Wrong($"expected {name}=\"...\"");
        int end = Find("\"") ?? throw Wrong($"the text of {name} has no end");
        string value = _text[_at..end].ToString();
        if (tag.Part(name) is not null)
            throw Wrong($"{name} stands twice in <{tag.Name}>");
        // A forgotten quote lets the value run on to the next one, perhaps in a later tag, and a <
        // gives that away. Thrown before Advance, the mistake names the line where the value
        // began.
        if (value.Contains('<'))
            throw Wrong($"the text of {name} has no end, or a < that must be written &lt;");
        Advance(end + 1);
        // Decoded last, so that &lt; passes the check above and &quot; doesn't end the value.
        return new(ContentKind.Attribute, line, name, value.Contains('&') ? WebUtility.HtmlDecode(value) : value);
    }

    string Name()
    {
        int end = _at;
        while (end < _text.Length && (char.IsLetterOrDigit(_text[end]) || _text[end] is '-' or '_' or '.'))
            end++;
        if (end == _at)
            throw Wrong("expected a name");
        string name = _text[_at..end].ToString();
        Advance(end);
        return name;
    }

    /// <summary>
    /// Stops at a &lt; or at the end of the file, so callers must tell the two apart.
    /// </summary>
    void SkipToTag()
    {
        while (true)
        {
            SkipBlanks();
            if (Take("<!--"))
                SkipPast("-->");
            // Some editors put <?xml ...?> first.
            else if (Take("<?"))
                SkipPast("?>");
            else if (!IsAtEnd && _text[_at] != '<')
                throw Wrong("expected a tag; texts stand in attributes");
            else
                return;
        }
    }

    void SkipPast(string end)
    {
        int found = Find(end) ?? throw Wrong($"expected {end}");
        Advance(found + end.Length);
    }

    void SkipBlanks()
    {
        int end = _at;
        while (end < _text.Length && char.IsWhiteSpace(_text[end]))
            end++;
        Advance(end);
    }

    /// <summary>
    /// Moves on only if the wanted text stands right here. It counts no lines, so that text must
    /// hold no line break.
    /// </summary>
    bool Take(string wanted)
    {
        if (!_text[_at..].StartsWith(wanted))
            return false;
        _at += wanted.Length;
        return true;
    }

    void Advance(int to)
    {
        _line += _text[_at..to].Count('\n');
        _at = to;
    }

    /// <summary>Finds the next place of a text from here on.</summary>
    readonly int? Find(string wanted) => _text[_at..].IndexOf(wanted) is >= 0 and var found ? _at + found : null;

    readonly ContentSyntaxException Wrong(string what) => new(_line, what);
}
