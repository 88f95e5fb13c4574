using System.Xml.Linq;

/// <summary>
/// A part of a figure: a group with a circle in it that is named after it and marks the point it turns around.
/// </summary>
sealed record DrawnPart(XElement Group, string Id, float PivotX, float PivotY)
{
    /// <summary>All parts of a drawing, from back to front.</summary>
    public static IEnumerable<DrawnPart> AllOf(XDocument drawing) =>
        drawing.Descendants().Select(Read).OfType<DrawnPart>();

    /// <summary>The build that the drawing names, or else the one that its parts fit.</summary>
    public static string? BuildOf(XDocument drawing)
    {
        if ((string?)drawing.Top().Attribute("data-build") is { } named)
            return named;
        HashSet<string> parts = [.. AllOf(drawing).Select(part => part.Id)];
        if (!parts.Contains("body"))
            return null;
        if (parts.Contains("wing-front"))
            return "flyer";
        return parts.Contains("leg-front") ? "biped" : "blob";
    }

    /// <summary>The part that an element is; null when it is none.</summary>
    public static DrawnPart? Read(XElement element) =>
        element.Name.LocalName == "g"
        && element.Id() is { } id
        && element.Elements().FirstOrDefault(inner => inner.Id() == id + "-pivot") is { } pivot
            ? new(element, id, pivot.Number("cx"), pivot.Number("cy"))
            : null;
}
