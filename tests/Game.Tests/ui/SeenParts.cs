using System.Numerics;
using Engine;

/// <summary>Where on a canvas texts and images are seen.</summary>
static class SeenParts
{
    /// <summary>Lists texts, with the place of their letters, and images, from back to front.</summary>
    public static List<(Text? Text, Area Area)> Below(SceneObject canvas)
    {
        Screens screens = Game.Current.Screens;
        screens.Layout();
        var seen = new List<(Text? Text, Area Area)>();
        foreach (Canvas one in screens.Canvases)
            if (one.Object.IsIn(canvas))
                Walk(one.Object, one, seen);
        return seen;
    }

    /// <summary>Finds texts that lie over each other, unless an image between them hides the lower one.</summary>
    public static IEnumerable<string> FindOverlaps(List<(Text? Text, Area Area)> seen)
    {
        for (int i = 0; i < seen.Count; i++)
        for (int k = i + 1; k < seen.Count && seen[i].Text is not null; k++)
        {
            if (
                seen[k].Text is not { } other
                || seen[i].Area.Cut(seen[k].Area) is not { Size: { X: > 1, Y: > 1 } } both
            )
                continue;
            if (!seen[i..k].Exists(between => between.Text is null && Holds(between.Area, both)))
                yield return $"\"{seen[i].Text.Value}\" and \"{other.Value}\" overlap";
        }
    }

    /// <summary>
    /// The free room above the first line and below the last one, which letters may use that had to grow.
    /// </summary>
    public static float Air(Text text, Box box) =>
        text.LetterSize
        * box.Size.Y
        / box.AreaOnCanvas.Size.Y
        * ((text.style?.look ?? new TextLook()).lineHeight - 0.9f);

    public static bool Holds(Area around, Area inner) => Vector2.Distance(around.Cut(inner).Size, inner.Size) < 1;

    /// <summary>Whether an area isn't scrolled away.</summary>
    public static bool IsInside(SceneObject at, Area area) =>
        at.GetInParents<Mask>()?.Object.Get<Box>() is not { } mask || Holds(mask.AreaOnCanvas, area);

    static void Walk(SceneObject at, Canvas canvas, List<(Text?, Area)> seen)
    {
        if (!at.IsActive || at.Get<Canvas>() is { } other && other != canvas)
            return;
        if (at.Get<Box>() is { Size: { X: > 0, Y: > 0 } } box && at.ToWorld.GetDeterminant() > 0)
        {
            Area area = box.AreaOnCanvas;
            if (at.Get<Image>() is { tint.A: > 0.5f })
                seen.Add((null, area));
            if (at.Get<Text>() is { IsActive: true } text && IsInside(at, area))
            {
                TextLook look = text.style?.look ?? new TextLook();
                // Between two lines there is air that may lie over anything.
                Vector2 ink = text.SizeIn(box.Size) - new Vector2(0, Air(text, box));
                ink *= area.Size / box.Size;
                seen.Add((text, new(area.Least + (area.Size - ink) * (text.align ?? look.align).Anchor, ink)));
            }
        }
        foreach (SceneObject child in at.Children)
            Walk(child, canvas, seen);
    }
}
