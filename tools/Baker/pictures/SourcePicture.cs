using System.Text.RegularExpressions;
using System.Xml.Linq;

/// <summary>A picture as it was drawn, or a variant of one.</summary>
/// <param name="Name">Folder and name, such as "enemies/ice-slime".</param>
/// <param name="Variant">Null when it is shown as drawn.</param>
sealed partial record SourcePicture(string Name, string File, Variant? Variant = null)
{
    /// <summary>All that decides how it looks.</summary>
    public string Source =>
        $"{ReadText()} {string.Join(' ', Variant?.Hide ?? [])} / {string.Join(' ', Variant?.Show ?? [])}";

    public XDocument Read()
    {
        XDocument drawing = XDocument.Parse(ReadText(), LoadOptions.SetLineInfo);
        if (Variant is null)
            return drawing;
        foreach (XElement group in drawing.Descendants())
            if (Variant.Hide.Contains(group.Id()))
                group.SetAttributeValue("display", "none");
            else if (Variant.Show.Contains(group.Id()))
                group.SetAttributeValue("display", null);
        return drawing;
    }

    string ReadText()
    {
        string text = System.IO.File.ReadAllText(File);
        // All colours change at once, or one that is both new and old would change twice.
        return Variant is null
            ? text
            : Colour()
                .Replace(text, found => Variant.Colours.GetValueOrDefault(found.Value.ToLowerInvariant(), found.Value));
    }

    [GeneratedRegex("#[0-9a-fA-F]{6}\\b")]
    public static partial Regex Colour();
}

/// <summary>A change of colours and groups that gives the same drawing another look.</summary>
/// <param name="Colours">Each colour that is replaced, with its partner.</param>
/// <param name="Hide">Groups that are left out.</param>
/// <param name="Show">Groups that the drawing itself keeps hidden.</param>
sealed record Variant(IReadOnlyDictionary<string, string> Colours, string[] Hide, string[] Show);
