/*
 * Sorts the elements of an SVG by tag name, reads their numbers, and draws a whole document on a
 * canvas or writes a surface to a PNG. Draw turns the XDocument back into text for Svg.Skia, so
 * changes made to the tree in memory are drawn too. It relies on ViewBox, which needs that
 * attribute on the root.
 */
using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

/// <summary>Questions about the elements of an SVG, and drawing it.</summary>
static class SvgDrawing
{
    static readonly string[] _definitions = ["defs", "clipPath", "mask", "linearGradient", "radialGradient"];
    static readonly string[] _shapes = ["path", "ellipse", "circle", "rect", "line", "polyline", "polygon", "use"];

    public static string? Id(this XElement element) => (string?)element.Attribute("id");

    public static bool IsPart(this XElement element) => DrawnPart.Read(element) is not null;

    /// <summary>
    /// What lies inside a definition counts as well: a path within a clipPath is both a shape and a
    /// definition, so IsShape alone doesn't tell whether it is painted where it stands.
    /// </summary>
    public static bool IsDefinition(this XElement element) =>
        element.AncestorsAndSelf().Any(e => _definitions.Contains(e.Name.LocalName));

    public static bool IsShape(this XElement element) => _shapes.Contains(element.Name.LocalName);

    /// <summary>
    /// A missing attribute counts as 0, but one with a unit, such as "10px", throws a
    /// FormatException.
    /// </summary>
    public static float Number(this XElement element, string attribute) =>
        float.Parse((string?)element.Attribute(attribute) ?? "0", CultureInfo.InvariantCulture);

    public static XElement Top(this XDocument drawing) => drawing.Root!; // A drawing that was read has a root.

    public static SKRect ViewBox(XDocument drawing)
    {
        float[] box =
        [
            .. ((string?)drawing.Top().Attribute("viewBox") ?? throw new FormatException("The viewBox is missing."))
                .Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                .Select(n => float.Parse(n, CultureInfo.InvariantCulture)),
        ];
        return SKRect.Create(box[0], box[1], box[2], box[3]);
    }

    /// <summary>Draws with the origin of the picture at the canvas's own.</summary>
    public static void Draw(this SKCanvas canvas, XDocument drawing, SKPaint? paint = null)
    {
        SKRect box = ViewBox(drawing);
        using SKSvg svg = SKSvg.CreateFromSvg(drawing.ToString(SaveOptions.DisableFormatting));
        canvas.Save();
        // With a viewBox of "-32 -32 64 64" this moves the picture by -32 both ways, which puts
        // its point 0,0 on the canvas's own.
        canvas.Translate(box.Left, box.Top);
        canvas.DrawPicture(svg.Picture ?? throw new FormatException("Nothing can be drawn from this."), paint);
        canvas.Restore();
    }

    public static void SavePng(SKSurface surface, string file)
    {
        using SKImage image = surface.Snapshot();
        using SKData png = image.Encode(SKEncodedImageFormat.Png, 100);
        new FileInfo(file).Directory!.Create(); // Every file lies in one.
        using FileStream stream = File.Create(file);
        png.SaveTo(stream);
        Console.WriteLine($"{file}: {image.Width} x {image.Height}");
    }
}
