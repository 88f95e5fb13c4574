/*
 * Walks the tokens of a JSON file once, from front to back, and turns them into a tree of nodes.
 * Parse moves the reader to the first token, and Node calls itself for what lies inside objects
 * and lists. Each call starts on the first token of its value and ends on the last.
 */
using System.Text;
using System.Text.Json;

/// <summary>A JSON file as nodes that know their lines.</summary>
ref struct JsonNodes
{
    readonly ReadOnlySpan<byte> _bytes;
    Utf8JsonReader _reader;
    int _line = 1,
        _countedTo;

    JsonNodes(ReadOnlySpan<byte> bytes)
    {
        _bytes = bytes;
        _reader = new Utf8JsonReader(bytes);
    }

    public static ContentNode Parse(ReadOnlySpan<byte> bytes)
    {
        // The JSON reader would take a byte order mark for a wrong character.
        if (bytes.StartsWith(Encoding.UTF8.Preamble))
            bytes = bytes[3..];
        var nodes = new JsonNodes(bytes);
        try
        {
            nodes._reader.Read();
            ContentNode root = nodes.Node("");
            nodes._reader.Read(); // Anything behind the root throws here.
            return root;
        }
        catch (JsonException problem)
        {
            // The message ends with its own place, counted from zero; that is cut off, and the
            // line is given counted from one.
            string text = problem.Message.Split(" LineNumber")[0];
            throw new ContentSyntaxException((int)(problem.LineNumber ?? 0) + 1, "no proper JSON: " + text);
        }
    }

    ContentNode Node(string name)
    {
        // Taken before the loops below move the reader on. For a part it is the line of the value,
        // not of its key.
        int line = Line();
        switch (_reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var record = new ContentNode(ContentKind.Object, line, name);
                while (_reader.Read() && _reader.TokenType == JsonTokenType.PropertyName)
                {
                    string key = Text();
                    _reader.Read();
                    record.Parts.Add(Node(key));
                }
                return record;
            case JsonTokenType.StartArray:
                var list = new ContentNode(ContentKind.List, line, name);
                while (_reader.Read() && _reader.TokenType != JsonTokenType.EndArray)
                    list.Parts.Add(Node(""));
                return list;
            case JsonTokenType.String:
                return new(ContentKind.Text, line, name, Text());
            case JsonTokenType.Number:
                return new(ContentKind.Number, line, name, Encoding.UTF8.GetString(_reader.ValueSpan));
            default:
                return new(ContentKind.Word, line, name, Encoding.UTF8.GetString(_reader.ValueSpan));
        }
    }

    string Text()
    {
        try
        {
            // The callers have seen that a text stands here.
            return _reader.GetString()!;
        }
        catch (InvalidOperationException)
        {
            throw new ContentSyntaxException(Line(), "half a character in a text");
        }
    }

    int Line()
    {
        int at = (int)_reader.TokenStartIndex;
        _line += _bytes[_countedTo..at].Count((byte)'\n');
        _countedTo = at;
        return _line;
    }
}
