using System.Text.RegularExpressions;
using System.Xml.Linq;

/// <summary>A picture as it was drawn, or one with other colours and shapes.</summary>
/// <param name="Name">Folder and name, such as "enemies/ice-slime".</param>
/// <param name="Colours">Each colour that is replaced, with its partner; null when it is shown as drawn.</param>
/// <param name="Hide">Groups of the drawing that are left out.</param>
/// <param name="Show">Groups that the drawing itself hides.</param>
sealed partial record SourcePicture(string Name, string File, IReadOnlyDictionary<string, string>? Colours = null, IReadOnlyList<string>? Hide = null, IReadOnlyList<string>? Show = null)
{
    public string ReadText()
    {
        string text = System.IO.File.ReadAllText(File);
        foreach (string group in Hide ?? []) text = Switch(text, $"<g id=\"{group}\">", $"<g id=\"{group}\" display=\"none\">");
        foreach (string group in Show ?? []) text = Switch(text, $"<g id=\"{group}\" display=\"none\">", $"<g id=\"{group}\">");
        // All at once, or a colour that is both new and old would change twice.
        return Colours is null ? text : Colour().Replace(text, found => Colours.GetValueOrDefault(found.Value.ToLowerInvariant(), found.Value));
    }

    string Switch(string text, string from, string to) =>
        text.Contains(from) ? text.Replace(from, to) : throw new FormatException($"{Name} needs {from} in {System.IO.Path.GetFileName(File)}.");

    public XDocument Read() => XDocument.Parse(ReadText(), LoadOptions.SetLineInfo);

    [GeneratedRegex("#[0-9a-fA-F]{6}\\b")]
    public static partial Regex Colour();
}
