using System.Text.Json;
using System.Text.RegularExpressions;
using System.Xml;

/// <summary>
/// Gathers what is wrong in the files of the drawings, so that one build lists all of it, with lines, as its own
/// errors.
/// </summary>
sealed partial class ArtMistakes
{
    readonly List<string> _found = [];

    /// <param name="about">The entry that is read, or null for the whole file.</param>
    public void Try(string file, string? about, Action read)
    {
        try
        {
            read();
        }
        catch (Exception problem)
            when (problem
                    is FormatException
                        or JsonException
                        or KeyNotFoundException
                        or InvalidOperationException
                        or ArgumentException
            )
        {
            _found.Add(Tell(file, problem, about));
        }
    }

    public void ThrowIfAny()
    {
        if (_found.Count > 0)
            throw new FormatException(string.Join('\n', _found));
    }

    /// <summary>Tells a mistake as compilers write it.</summary>
    public static string Tell(string file, Exception problem, string? about = null)
    {
        string said = problem is KeyNotFoundException ? "something that it needs is missing" : problem.Message,
            text = about is null ? said : $"\"{about}\": {said}";
        long line = problem switch
        {
            JsonException { LineNumber: { } number } => number + 1,
            XmlException { LineNumber: > 0 } xml => xml.LineNumber,
            _ when Quoted().Match(text) is { Success: true, Value: var word } => Array.FindIndex(
                File.ReadAllLines(file),
                one => one.Contains(word)
            ) + 1,
            _ => 1,
        };
        return $"{file}({Math.Max(1, line)}): error : {text}";
    }

    /// <summary>A mistake names what it is about, and that stands in the file as it is quoted.</summary>
    [GeneratedRegex("\"[^\"]+\"")]
    private static partial Regex Quoted();
}
