using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

/// <summary>Questions about the elements of an SVG, and drawing it.</summary>
static class SvgDrawing
{
    static readonly string[] Definitions = ["defs", "clipPath", "mask", "linearGradient", "radialGradient"];
    static readonly string[] Shapes = ["path", "ellipse", "circle", "rect", "line", "polyline", "polygon", "use"];

    public static string? Id(this XElement element) => (string?)element.Attribute("id");

    /// <summary>
    /// A part is a group with a circle in it that is named after it and marks the point it turns around.
    /// </summary>
    public static bool IsPart(this XElement element) => element.Pivot() is not null;

    public static XElement? Pivot(this XElement element) =>
        element.Name.LocalName == "g" && element.Id() is { } id
            ? element.Elements().FirstOrDefault(inner => inner.Id() == id + "-pivot")
            : null;

    public static bool IsDefinition(this XElement element) =>
        element.AncestorsAndSelf().Any(e => Definitions.Contains(e.Name.LocalName));

    public static bool IsShape(this XElement element) => Shapes.Contains(element.Name.LocalName);

    public static float Number(this XElement element, string attribute) =>
        float.Parse((string?)element.Attribute(attribute) ?? "0", CultureInfo.InvariantCulture);

    public static SKRect ViewBox(XDocument drawing)
    {
        float[] box =
        [
            .. ((string?)drawing.Root!.Attribute("viewBox") ?? throw new FormatException("The viewBox is missing."))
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
        canvas.Translate(box.Left, box.Top);
        canvas.DrawPicture(svg.Picture ?? throw new FormatException("Nothing can be drawn from this."), paint);
        canvas.Restore();
    }

    public static void SavePng(SKSurface surface, string file)
    {
        using SKImage image = surface.Snapshot();
        using SKData png = image.Encode(SKEncodedImageFormat.Png, 100);
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder)
            Directory.CreateDirectory(folder);
        using FileStream stream = File.Create(file);
        png.SaveTo(stream);
        Console.WriteLine($"{file}: {image.Width} x {image.Height}");
    }
}
