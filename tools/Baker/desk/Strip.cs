using System.Globalization;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

/// <summary>A figure in all its clips, one row each: only there shows what breaks in the fifth pose.</summary>
static class Strip
{
    const int Poses = 8;
    const float LetterSize = 16;

    public static int Draw(string[] args)
    {
        var options = new Options(args);
        ArtFolder art = ArtFolder.Find();
        SourcePicture picture = art.Select(options.Words) is [SourcePicture only]
            ? only
            : throw new FormatException("Name one figure.");
        XDocument drawing = picture.Read();
        FigureBuild build =
            BuildOf(drawing) is { } name && art.Builds.TryGetValue(name, out FigureBuild? known)
                ? known
                : throw new FormatException(
                    $"{picture.Name} has no build: it needs a part \"body\", or data-build with the name of a file "
                        + $"in clips."
                );

        float scale = options.Value("--cell") is { } cell ? float.Parse(cell, CultureInfo.InvariantCulture) / 128 : 1;
        SKRect box = Wider(SvgDrawing.ViewBox(drawing));
        (float width, float height) = (box.Width * scale, box.Height * scale);
        using SKSurface surface = SKSurface.Create(
            new SKImageInfo((int)(width * Poses), (int)(height * build.Clips.Count))
        );
        SKCanvas canvas = surface.Canvas;
        canvas.Clear(Sheet.Floor);
        using SKTypeface face = SKTypeface.FromFile(Path.Combine(art.Path, "..", "fonts", "text.ttf"));
        using var font = new SKFont(face, LetterSize);
        using var letters = new SKPaint { IsAntialias = true, Color = Sheet.Text };
        float y = 0;
        foreach (Clip clip in build.Clips.Values)
        {
            for (int i = 0; i < Poses; i++)
            {
                // A loop ends where it starts, others show their last pose too.
                float time = clip.Length * i / (clip.Loops ? Poses : Poses - 1);
                canvas.Save();
                canvas.ClipRect(SKRect.Create(i * width, y, width, height));
                canvas.Translate(i * width - box.Left * scale, y - box.Top * scale);
                canvas.Scale(scale);
                DrawPose(canvas, picture, build, clip, time, box);
                canvas.Restore();
                canvas.DrawText($"{time:0.00}", i * width + 6, y + height - 6, SKTextAlign.Left, font, letters);
            }
            canvas.DrawText(
                $"{clip.Name}  {string.Join("  ", clip.Events.ToArray().Select(e => $"{e.Raise} {e.At:0.00}"))}",
                6,
                y + LetterSize + 2,
                SKTextAlign.Left,
                font,
                letters
            );
            y += height;
        }
        SvgDrawing.SavePng(surface, options.Value("-o") ?? "strip.png");
        return 0;
    }

    /// <summary>What the file says, or else what its parts say.</summary>
    public static string? BuildOf(XDocument drawing)
    {
        if ((string?)drawing.Root!.Attribute("data-build") is { } named)
            return named;
        HashSet<string> parts = [.. drawing.Descendants().Where(e => e.IsPart()).Select(e => e.Id()!)];
        return !parts.Contains("body") ? null
            : parts.Contains("wing-front") ? "flyer"
            : parts.Contains("leg-front") ? "biped"
            : "blob";
    }

    /// <summary>Weapons swing, blobs jump and the dead fall over, all beyond the edge of the drawing.</summary>
    public static SKRect Wider(SKRect box) =>
        SKRect.Create(
            box.Left - MathF.Round(box.Width * 0.25f),
            box.Top - MathF.Round(box.Height * 0.15f),
            MathF.Round(box.Width * 1.8f),
            MathF.Round(box.Height * 1.3f)
        );

    public static void DrawPose(
        SKCanvas canvas,
        SourcePicture picture,
        FigureBuild build,
        Clip clip,
        float time,
        SKRect box
    )
    {
        PartPose root = clip.PoseOf(FigureBuild.Root, time);
        XDocument posed = picture.Read();
        posed.Root!.SetAttributeValue(
            "viewBox",
            FormattableString.Invariant($"{box.Left} {box.Top} {box.Width} {box.Height}")
        );
        posed.Root.SetAttributeValue("width", box.Width);
        posed.Root.SetAttributeValue("height", box.Height);
        XElement[] parts = [.. posed.Descendants().Where(e => e.IsPart())];
        string shown = FaceName(clip.FaceAt(time));
        if (parts.All(part => part.Id() != shown))
            shown = FaceName(Face.Calm);
        foreach (XElement part in parts)
        {
            string id = part.Id()!;
            if (build.PartNumber(id) is { } number)
                Pose(part, clip.PoseOf(number, time));
            if (id.StartsWith("face-"))
                part.SetAttributeValue("display", id == shown ? null : "none");
        }

        // In three layers, because what lies on the ground stays there: behind the figure, the figure, in front of it.
        XElement[] tops = [.. posed.Root.Elements().Where(e => !e.IsDefinition())];
        int first = Array.FindIndex(tops, top => !IsGround(top)),
            last = Array.FindLastIndex(tops, top => !IsGround(top));
        Layer(tops[..first], new SKPaint());
        canvas.Save();
        canvas.Translate(root.X, root.Y);
        canvas.RotateDegrees(root.Turn);
        canvas.Scale(root.Wide, root.High);
        Layer(
            tops[first..(last + 1)],
            new SKPaint
            {
                Color = SKColors.White.WithAlpha((byte)(root.Alpha * 255)),
                ColorFilter = SKColorFilter.CreateBlendMode(
                    SKColors.White.WithAlpha((byte)(root.Flash * 255)),
                    SKBlendMode.SrcATop
                ),
            }
        );
        canvas.Restore();
        Layer(tops[(last + 1)..], new SKPaint());

        void Layer(XElement[] shown, SKPaint paint)
        {
            using (paint)
            {
                foreach (XElement top in tops.Where(top => top.Parent is not null))
                    top.Remove();
                posed.Root!.Add(shown);
                if (shown.Length > 0)
                    canvas.Draw(posed, paint);
            }
        }
    }

    static bool IsGround(XElement top) => top.Id() is "shadow" or "soil";

    static string FaceName(Face face) => "face-" + face.ToString().ToLowerInvariant();

    static void Pose(XElement part, in PartPose pose)
    {
        XElement pivot = part.Pivot()!;
        (float x, float y) = (pivot.Number("cx"), pivot.Number("cy"));
        part.SetAttributeValue(
            "transform",
            string.Create(
                    CultureInfo.InvariantCulture,
                    $"{(string?)part.Attribute("transform")} translate({x + pose.X} {y + pose.Y}) "
                        + $"rotate({pose.Turn}) scale({pose.Wide} {pose.High}) translate({-x} {-y})"
                )
                .Trim()
        );
        if (pose.Alpha < 1)
            part.SetAttributeValue("opacity", pose.Alpha.ToString(CultureInfo.InvariantCulture));
    }
}
