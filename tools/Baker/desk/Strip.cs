/*
 * Shows one figure moving: a row for each clip of its build, with poses spread over the length of
 * the clip. Draw finds the figure and its build, and its local functions share the canvas, the box
 * and the scale. For each pose, DrawPose takes a freshly read drawing from Posed, in which the
 * parts and the face are set, and draws it in three layers, of which only the middle one follows
 * the root. DrawPose works in the units of the drawing, so its caller places and scales the canvas
 * first.
 */
using System.Globalization;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

/// <summary>
/// Draws a figure in all its clips, one row each. A part may look right in most poses and come loose in one of them.
/// </summary>
static class Strip
{
    /// <summary>
    /// Must stay above 1, since clips that do not loop divide by one less.
    /// </summary>
    const int Poses = 8;
    const float LetterSize = 16,
        Margin = 6;

    public static int Draw(string[] args)
    {
        var options = new Options(args, [], "-o", "--cell");
        ArtFolder art = ArtFolder.Find();
        // Select throws for an unknown word, but one word can also mean several pictures, and no
        // word means all of them. Only exactly one passes.
        SourcePicture picture = art.Select(options.Words) is [SourcePicture only]
            ? only
            : throw new FormatException("Name one figure.");
        XDocument drawing = picture.Read();
        FigureBuild build = Find(art, picture, DrawnPart.BuildOf(drawing));
        float scale = Sheet.ScaleOf(options);
        // All cells share this room. A view box of 0 0 100 100 becomes -25 -15 180 130: 25 more on
        // the left, 55 on the right, 15 above and 15 below.
        SKRect box = Wider(SvgDrawing.ViewBox(drawing));
        float width = box.Width * scale,
            height = box.Height * scale;
        using SKSurface surface = SKSurface.Create(
            new SKImageInfo((int)(width * Poses), (int)(height * build.Clips.Count))
        );
        SKCanvas canvas = surface.Canvas;
        canvas.Clear(Sheet.Floor);
        using SKTypeface face = SKTypeface.FromFile(Path.Combine(art.Folder, "..", "fonts", "text.ttf"));
        using var font = new SKFont(face, LetterSize);
        using var letters = new SKPaint { IsAntialias = true, Color = Sheet.Text };
        float y = 0;
        foreach (Clip clip in build.Clips.Values)
        {
            DrawRow(clip, y);
            y += height;
        }
        SvgDrawing.SavePng(surface, options.Value("-o") ?? "strip.png");
        return 0;

        void DrawRow(Clip clip, float y)
        {
            // With a length of 1.4, a loop is drawn at 0, 0.175 and so on up to 1.225, while
            // another clip goes in steps of 0.2 and reaches 1.4.
            for (int i = 0; i < Poses; i++)
            {
                // A loop ends where it starts, others show their last pose too.
                float time = clip.Length * i / (clip.Loops ? Poses : Poses - 1);
                canvas.Save();
                // Clipped before the canvas is moved, while the numbers are still pixels of the
                // strip. Otherwise a swinging part would paint over the next pose.
                canvas.ClipRect(SKRect.Create(i * width, y, width, height));
                canvas.Translate(i * width - box.Left * scale, y - box.Top * scale);
                canvas.Scale(scale);
                DrawPose(canvas, picture, build, clip, time, box);
                canvas.Restore();
                // Written after Restore, so that the letters are neither scaled nor clipped.
                Write($"{time:0.00}", i * width + Margin, y + height - Margin);
            }
            string events = string.Join("  ", clip.Events.ToArray().Select(e => $"{e.Raise} {e.At:0.00}"));
            Write($"{clip.Name}  {events}", Margin, y + LetterSize + 2);
        }

        void Write(string text, float x, float y) => canvas.DrawText(text, x, y, SKTextAlign.Left, font, letters);
    }

    /// <summary>
    /// The room that a moving figure needs. Weapons swing, blobs jump and the dead fall over, all beyond the edge of
    /// the drawing.
    /// </summary>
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
        // The root's pose moves the figure as a whole, so it goes on the canvas below and not into
        // a group of the drawing.
        PartPose root = clip.PoseOf(FigureBuild.Root, time);
        XDocument posed = Posed(picture, build, clip, time);
        XElement top = posed.Top();
        // The wider box replaces the drawing's own, or what moves past the old edge would be cut
        // off. With width and height equal to it, one unit stays one unit. Invariant keeps decimal
        // commas out.
        top.SetAttributeValue("viewBox", FormattableString.Invariant($"{box.Left} {box.Top} {box.Width} {box.Height}"));
        top.SetAttributeValue("width", box.Width);
        top.SetAttributeValue("height", box.Height);

        // The drawing has three layers, because what lies on the ground stays there: behind the figure, the figure, in
        // front of it.
        XElement[] layers = [.. top.Elements().Where(e => !e.IsDefinition())];
        // Shadow, body, soil gives 1 for both, so the slices hold one layer each. Ground between
        // two layers of the figure moves with the figure. At least one layer must not be ground,
        // as both searches give -1 otherwise.
        int first = Array.FindIndex(layers, layer => !IsGround(layer)),
            last = Array.FindLastIndex(layers, layer => !IsGround(layer));
        DrawOnly(canvas, posed, layers[..first]);
        canvas.Save();
        // Points are scaled first, then turned, then shifted, so scaling and turning happen around
        // the origin of the drawing.
        canvas.Translate(root.X, root.Y);
        canvas.RotateDegrees(root.Turn);
        canvas.Scale(root.Wide, root.High);
        // The alpha of the white fades the figure. The filter lays white over it only where
        // something is painted: a Flash of 0 changes nothing, 1 makes it all white.
        using var paint = new SKPaint
        {
            Color = SKColors.White.WithAlpha((byte)(root.Alpha * 255)),
            ColorFilter = SKColorFilter.CreateBlendMode(
                SKColors.White.WithAlpha((byte)(root.Flash * 255)),
                SKBlendMode.SrcATop
            ),
        };
        DrawOnly(canvas, posed, layers[first..(last + 1)], paint);
        canvas.Restore();
        DrawOnly(canvas, posed, layers[(last + 1)..]);
    }

    /// <summary>
    /// A dictionary takes no null as a key, so a drawing without a build is looked up as "" and
    /// ends in the same error as an unknown name.
    /// </summary>
    static FigureBuild Find(ArtFolder art, SourcePicture picture, string? build) =>
        art.Builds.GetValueOrDefault(build ?? "")
        ?? throw new FormatException(
            $"{picture.Name} has no build: it needs a part \"body\", or data-build with the name of a file in clips."
        );

    /// <summary>Draws these layers without the others, which are gone from the drawing then.</summary>
    static void DrawOnly(SKCanvas canvas, XDocument drawing, XElement[] layers, SKPaint? paint = null)
    {
        if (layers.Length == 0)
            return;
        XElement top = drawing.Top();
        // Definitions stay, because the layers may refer to them. The removed layers live on in
        // the caller's array and can be added in a later call.
        top.Elements().Where(static element => !element.IsDefinition()).Remove();
        top.Add(layers);
        canvas.Draw(drawing, paint);
    }

    /// <summary>The drawing with its parts and its face as they are at a moment of a clip.</summary>
    static XDocument Posed(SourcePicture picture, FigureBuild build, Clip clip, float time)
    {
        // Read anew for each pose: Pose adds to the transform that it finds, so poses would pile
        // up in a shared drawing.
        XDocument posed = picture.Read();
        DrawnPart[] parts = [.. DrawnPart.AllOf(posed)];
        // A drawing that lacks the face of this moment shows the calm one instead.
        string shown = FaceName(clip.FaceAt(time));
        if (parts.All(part => part.Id != shown))
            shown = FaceName(Face.Calm);
        foreach (DrawnPart part in parts)
        {
            // Parts that the build does not know stay as drawn.
            if (build.PartNumber(part.Id) is { } number)
                Pose(part, clip.PoseOf(number, time));
            // Null removes the attribute, which also brings out a face that the drawing itself
            // keeps hidden.
            if (part.Id.StartsWith("face-"))
                part.Group.SetAttributeValue("display", part.Id == shown ? null : "none");
        }
        return posed;
    }

    static bool IsGround(XElement layer) => layer.Id() is "shadow" or "soil";

    static string FaceName(Face face) => "face-" + face.ToString().ToLowerInvariant();

    static void Pose(DrawnPart part, in PartPose pose)
    {
        // The rightmost step works first: the pivot goes to the origin, the part is scaled and
        // turned there, then goes back with the shift of the pose. A pivot of 10 20 and a shift of
        // 3 0 end in translate(13 20). The group's own transform stays outermost, as the pivot is
        // measured inside it.
        string moved = string.Create(
            CultureInfo.InvariantCulture,
            $"{(string?)part.Group.Attribute("transform")} translate({part.PivotX + pose.X} {part.PivotY + pose.Y}) "
                + $"rotate({pose.Turn}) scale({pose.Wide} {pose.High}) translate({-part.PivotX} {-part.PivotY})"
        );
        part.Group.SetAttributeValue("transform", moved.Trim());
        // At full alpha the drawing's own opacity is kept; below that, the pose replaces it.
        if (pose.Alpha < 1)
            part.Group.SetAttributeValue("opacity", pose.Alpha.ToString(CultureInfo.InvariantCulture));
    }
}
