using System.Text.RegularExpressions;
using System.Xml.Linq;

/// <summary>A picture as it was drawn, or one with other colours.</summary>
/// <param name="Name">Folder and name, such as "enemies/ice-slime".</param>
/// <param name="Colours">Each colour that is replaced, with its partner; null when it is shown as drawn.</param>
sealed partial record SourcePicture(string Name, string File, IReadOnlyDictionary<string, string>? Colours = null)
{
    public string ReadText()
    {
        string text = System.IO.File.ReadAllText(File);
        // All at once, or a colour that is both new and old would change twice.
        return Colours is null ? text : Colour().Replace(text, found => Colours.GetValueOrDefault(found.Value.ToLowerInvariant(), found.Value));
    }

    public XDocument Read() => XDocument.Parse(ReadText(), LoadOptions.SetLineInfo);

    [GeneratedRegex("#[0-9a-fA-F]{6}\\b")]
    public static partial Regex Colour();
}
