/*
 * Checks the chosen pictures against the style, prints each mistake as file:line: text and then
 * the totals, and returns 1 if there was any mistake, else 0. Run reads the palette and the part
 * names once and hands them to the checks of each picture. A drawing goes through In, which parses
 * it and chains the rules for colours and ids, outlines, parts and, for figures, the whole body. A
 * variant goes through InRecolour, which looks only at its colours and at the groups it hides or
 * shows. The rules are lazy iterators, so they run when Run collects their results.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using Engine;

/// <summary>Lists what breaks the rules of the style, with file and line.</summary>
static partial class Check
{
    /// <summary>The colour of all outlines.</summary>
    public const string Ink = "#2a1838";

    /// <summary>
    /// Looked up both as attributes and as entries of a style attribute.
    /// </summary>
    static readonly string[] _colours = ["fill", "stroke", "stop-color", "flood-color", "color"];

    // A skeleton has no lids, so only these three are a must.
    static readonly string[] _faces = ["face-calm", "face-angry", "face-hurt"];

    public static int Run(string[] args)
    {
        ArtFolder art = ArtFolder.Find();
        IReadOnlySet<string> palette = art.ReadPalette();
        IReadOnlySet<string> partNames = PartNames(art);
        var mistakes = new List<string>();
        List<SourcePicture> pictures = art.Select(new Options(args, []).Words);
        foreach (SourcePicture picture in pictures)
        {
            // A variant is written down in the file of recolours, so its mistakes point there and
            // not at the drawing it is made from.
            string file = Path.GetRelativePath(
                Directory.GetCurrentDirectory(),
                picture.Variant is null ? picture.File : art.RecoloursFile
            );
            // In gives its mistakes rule by rule; Order sorts them by line, then by text, so that
            // they can be followed down the file.
            IEnumerable<(int Line, string Text)> found = picture.Variant is { } variant
                ? InRecolour(picture, variant, art, palette)
                : In(picture, palette, partNames).Order();
            mistakes.AddRange(found.Select(one => $"{file}:{one.Line}: {one.Text}"));
        }
        foreach (string mistake in mistakes)
            Console.WriteLine(mistake);
        Console.WriteLine($"{pictures.Count} pictures, {mistakes.Count} mistakes");
        return mistakes.Count > 0 ? 1 : 0;
    }

    /// <summary>
    /// A name counts as soon as one build uses it, whichever build the checked picture belongs to.
    /// </summary>
    public static IReadOnlySet<string> PartNames(ArtFolder art) =>
        art.Builds.Values.SelectMany(build => build.PartNames).ToHashSet();

    public static IEnumerable<(int Line, string Text)> In(
        SourcePicture picture,
        IReadOnlySet<string> palette,
        IReadOnlySet<string> partNames
    )
    {
        // Without a tree no other rule can run, so the parser's complaint is the only mistake
        // told.
        if (!TryRead(picture, out XDocument? drawing, out (int Line, string Text) mistake))
            return [mistake];
        XElement[] all = [.. drawing.Top().Descendants()];
        // Gathered before the rules run, so a reference may point to an element further down.
        HashSet<string> ids = [.. all.Select(static element => element.Id()).OfType<string>()];
        IEnumerable<(int, string)> found = InDrawing(drawing.Top(), all, ids, palette)
            .Concat(all.SelectMany(element => InOutline(picture, element)))
            .Concat(InParts(all, partNames));
        return IsFigure(picture, ids) ? found.Concat(InFigure(all, ids)) : found;
    }

    /// <summary>False when it is no XML; then the mistake says why.</summary>
    static bool TryRead(
        SourcePicture picture,
        [NotNullWhen(true)] out XDocument? drawing,
        out (int Line, string Text) mistake
    )
    {
        (drawing, mistake) = (null, default);
        try
        {
            // Only broken XML becomes a mistake in the list. Other failures, such as a file that
            // can't be opened, go on to the caller.
            drawing = picture.Read();
            return true;
        }
        catch (XmlException e)
        {
            mistake = (e.LineNumber, e.Message);
            return false;
        }
    }

    static IEnumerable<(int Line, string Text)> InDrawing(
        XElement root,
        XElement[] all,
        IReadOnlySet<string> ids,
        IReadOnlySet<string> palette
    )
    {
        if (root.Attribute("viewBox") is null)
            yield return (1, "the viewBox is missing");
        HashSet<string> known = [];
        foreach (XElement element in all)
        {
            int line = Line(element);
            // Add gives false from the second time on, so the first element with an id is not
            // blamed but each later one is.
            if (element.Id() is { } id && !known.Add(id))
                yield return (line, $"the id \"{id}\" is there twice");
            foreach (string colour in ColoursOf(element))
                if (!palette.Contains(colour))
                    yield return (line, $"the colour {colour} is not on the palette");
            if (element.Name.LocalName is "text" or "image")
                yield return (line, $"<{element.Name.LocalName}> has no place in a picture");
        }
        foreach (XElement element in all)
        {
            int line = Line(element);
            if (Target(element) is { } target && !ids.Contains(target))
                yield return (line, $"nothing has the id \"{target}\"");
            // SVG fills a shape with black when neither it nor a group around it says otherwise.
            if (element.IsShape() && !element.IsDefinition() && !HasFill(element))
                yield return (line, "a shape without fill is drawn black");
        }
    }

    /// <summary>Whether the shape, or a group around it, says how it is filled.</summary>
    static bool HasFill(XElement shape) =>
        shape.AncestorsAndSelf().Any(e => e.Attribute("fill") is not null || e.Attribute("style") is not null);

    static IEnumerable<(int Line, string Text)> InOutline(SourcePicture picture, XElement element)
    {
        if (Outline(element) is not { } width)
            yield break;
        (float[] around, float thinnest, float widest) = WidthsOf(picture);
        // Leaves room for rounding in scaled groups. With 5.4 around and 3.4 to 4.6 inside, 5.38
        // and 4.62 pass, but 5 is a mistake: it is 0.4 off the first and beyond 4.65.
        const float Rounding = 0.05f;
        bool fits =
            around.Any(wanted => Math.Abs(width - wanted) < Rounding)
            || (width > thinnest - Rounding && width < widest + Rounding);
        if (!fits)
            yield return (
                Line(element),
                FormattableString.Invariant(
                    $"an outline is {width:0.##} wide instead of {string.Join(" or ", around.Select(Told))}, "
                ) + $"or {Told(thinnest)} to {Told(widest)} inside the silhouette"
            );

        // Keeps the decimal point whatever the language of the system, like the invariant text
        // above.
        static string Told(float width) => width.ToString(CultureInfo.InvariantCulture);
    }

    static IEnumerable<(int Line, string Text)> InParts(XElement[] all, IReadOnlySet<string> partNames)
    {
        // Groups with other ids are free to have no pivot; only names that a build or a face uses
        // must be parts.
        foreach (XElement group in all.Where(static element => element.Name.LocalName == "g"))
            if (group.Id() is { } id && (partNames.Contains(id) || IsFace(id)) && !group.IsPart())
                yield return (Line(group), $"the part \"{id}\" has no circle \"{id}-pivot\"");
    }

    /// <summary>
    /// "face-calm" is tried as "calm", and the case of letters doesn't matter.
    /// </summary>
    static bool IsFace(string id) =>
        id.StartsWith("face-") && Enum.TryParse(id["face-".Length..], ignoreCase: true, out Face _);

    static IEnumerable<(int Line, string Text)> InFigure(XElement[] all, IReadOnlySet<string> ids)
    {
        if (!ids.Contains("body"))
            yield return (1, "the figure has no part \"body\"");
        if (!ids.Contains("shadow"))
            yield return (1, "the figure has no shadow");
        foreach (string face in _faces)
            if (!ids.Contains(face))
                yield return (1, $"the figure has no {face}");
        // A shape needs a part somewhere above it, not directly around it. For a part, a transform
        // on itself counts as much as one on a group further out.
        foreach (XElement element in all)
            if (element.IsShape() && !element.IsDefinition() && !element.Ancestors().Any(e => e.IsPart()))
                yield return (
                    Line(element),
                    "a shape lies outside of all parts and would stay behind when the figure moves"
                );
            else if (element.IsPart() && element.AncestorsAndSelf().Any(e => e.Attribute("transform") is not null))
                yield return (
                    Line(element),
                    $"the part \"{element.Id()}\" is turned or moved by a group: only what is inside a part may be"
                );
    }

    static IEnumerable<(int Line, string Text)> InRecolour(
        SourcePicture picture,
        Variant variant,
        ArtFolder art,
        IReadOnlySet<string> palette
    )
    {
        string[] lines = File.ReadAllLines(art.RecoloursFile);
        string shortName = picture.Name[(picture.Name.LastIndexOf('/') + 1)..];
        // Variants carry no line numbers, so the text is searched for the name in quotes, short or
        // in full: "bat" or "enemies/bat". The name must be there, as the searches in LineOf begin
        // at this line.
        int start = Array.FindIndex(lines, l => l.Contains($"\"{shortName}\"") || l.Contains($"\"{picture.Name}\""));
        int LineOf(string word) =>
            Array.FindIndex(lines, start, l => l.Contains(word, StringComparison.OrdinalIgnoreCase)) + 1;
        foreach ((string from, string to) in variant.Colours)
            if (!palette.Contains(to))
                yield return (LineOf(from), $"{picture.Name}: the colour {to} is not on the palette");
        HashSet<string?> ids = [.. picture.Read().Descendants().Select(e => e.Id())];
        // The quotes in the search keep an id from being found inside a longer one.
        foreach (string id in variant.Hide.Concat(variant.Show))
            if (!ids.Contains(id))
                yield return (LineOf($"\"{id}\""), $"{picture.Name}: there is no group \"{id}\" to hide or show");
    }

    /// <summary>
    /// XElement implements the interface explicitly, hence the cast. The number is 0 if the drawing
    /// was loaded without line information.
    /// </summary>
    static int Line(XElement element) => ((IXmlLineInfo)element).LineNumber;

    static IEnumerable<string> ColoursOf(XElement element)
    {
        IEnumerable<(string Name, string Value)> attributes = element
                .Attributes()
                .Select(static one => (one.Name.LocalName, one.Value)),
            styles = StyleEntry()
                .Matches((string?)element.Attribute("style") ?? "")
                .Select(static one => (one.Groups[1].Value, one.Groups[2].Value));
        // "none" is no colour, and a url only points to a gradient, whose stops are checked as
        // elements of their own. Lower case makes #2A1838 and #2a1838 the same.
        foreach ((string name, string value) in attributes.Concat(styles))
            if (_colours.Contains(name) && value != "none" && !value.StartsWith("url("))
                yield return value.ToLowerInvariant();
    }

    /// <summary>
    /// Comparing local names finds both href and xlink:href. A href goes first; without one, the
    /// first attribute that is wholly a url(#id) gives the target.
    /// </summary>
    static string? Target(XElement element) =>
        element.Attributes().FirstOrDefault(a => a.Name.LocalName == "href")?.Value.TrimStart('#')
        ?? element.Attributes().Select(a => UrlTarget().Match(a.Value)).FirstOrDefault(m => m.Success)?.Groups[1].Value;

    /// <summary>The width with which an outline is seen, also inside scaled groups.</summary>
    static float? Outline(XElement element)
    {
        // Only a use element with a stroke in ink and a width of its own is taken for an outline;
        // null tells InOutline to pass over the rest.
        if (
            element.Name.LocalName != "use"
            || (string?)element.Attribute("stroke") != Ink
            || element.Attribute("stroke-width") is null
        )
            return null;
        double width = element.Number("stroke-width");
        // Scales multiply from the element up to the root: a stroke of 10.8 inside scale(0.5) is
        // seen as 5.4.
        foreach (XElement group in element.AncestorsAndSelf())
        foreach (Match scale in Scale().Matches((string?)group.Attribute("transform") ?? ""))
        {
            double[] factors =
            [
                .. scale
                    .Groups[1]
                    .Value.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                    .Select(f => double.Parse(f, CultureInfo.InvariantCulture)),
            ];
            // The mean of both directions: scale(4, 1) widens by the root of 4, which is 2. With a
            // single factor, first and last are the same, so scale(2) gives 2 as well. Abs lets
            // mirrored groups, such as scale(-1, 1), keep their width.
            width *= Math.Sqrt(Math.Abs(factors[0] * factors[^1]));
        }
        return (float)width;
    }

    /// <summary>How wide outlines may be around the silhouette, and from where to where inside.</summary>
    static (float[] Around, float Thinnest, float Widest) WidthsOf(SourcePicture picture) =>
        Folder(picture) switch
        {
            "bosses" or "large" => ([7], 4.4f, 6),
            // The first width is for walls, the second for doors and things.
            "tiles" => ([5, 5.4f], 3.4f, 4.6f),
            _ => ([5.4f], 3.4f, 4.6f),
        };

    /// <summary>
    /// A drawing in another folder is held to the rules for figures too once it has a body or a
    /// calm face.
    /// </summary>
    static bool IsFigure(SourcePicture picture, HashSet<string> ids) =>
        Folder(picture) is "heroes" or "enemies" or "bosses" or "people"
        || ids.Contains("body")
        || ids.Contains("face-calm");

    // Every file lies in one.
    static string Folder(SourcePicture picture) => Path.GetFileName(Path.GetDirectoryName(picture.File)!);

    /// <summary>
    /// Group 1 is the property and group 2 its value, which ends at a semicolon or a space: "fill:
    /// #fff;" gives "fill" and "#fff".
    /// </summary>
    [GeneratedRegex(@"([\w-]+):\s*([^;\s]+)")]
    private static partial Regex StyleEntry();

    [GeneratedRegex(@"^url\(#([^)]+)\)$")]
    private static partial Regex UrlTarget();

    /// <summary>
    /// Takes all between the brackets, one factor or two; Outline splits them at spaces and commas.
    /// </summary>
    [GeneratedRegex(@"scale\(([^)]+)\)")]
    private static partial Regex Scale();
}
