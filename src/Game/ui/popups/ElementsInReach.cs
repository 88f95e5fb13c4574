using System.Numerics;
using Engine;

/// <summary>All that a finger could press just now, on whichever screens, and which of it lies next to which.</summary>
public sealed class ElementsInReach
{
    const float LeastWay = 20,
        AsideCosts = 3,
        ElsewhereCosts = 10_000,
        LineHeight = 60,
        MostOfWindow = 0.6f;

    readonly List<Touchable> _elements = [];

    public IReadOnlyList<Touchable> All => _elements;

    /// <summary>Null when it can't be pressed anywhere: locked, scrolled away, or behind something.</summary>
    public static Vector2? PlaceOn(Touchable? element)
    {
        if (element is not { CanBePressed: true } || element.Object.Need<Box>() is not { Size: { X: > 0, Y: > 0 } } box)
            return null;
        Area area = box.AreaOnCanvas;
        // Something small may cover its middle.
        foreach (
            Vector2 spot in (ReadOnlySpan<Vector2>)
                [new(0.5f), new(0.25f, 0.5f), new(0.75f, 0.5f), new(0.5f, 0.25f), new(0.5f, 0.75f), new(0.1f)]
        )
            if (element.IsInReachAt(area.Least + area.Size * spot))
                return area.Least + area.Size * spot;
        return null;
    }

    /// <summary>True for an element so large that a press anywhere means it: it needs no frame.</summary>
    public static bool FillsWindow(Touchable element)
    {
        Vector2 size = AreaOf(element).Size;
        return size.X * size.Y > MostOfWindow * CanvasFit.Width * CanvasFit.Height;
    }

    /// <summary>Searches anew.</summary>
    /// <param name="isCarrying">Whether empty places count, too, since something could be laid there.</param>
    public void Look(bool isCarrying = false)
    {
        _elements.Clear();
        Game.Current.Tree.Root.GetAllInChildren(_elements);
        _elements.RemoveAll(element => !IsMeant(element));
        bool IsMeant(Touchable element) =>
            element switch
            {
                BingoSlotUI { IsBare: true } => isCarrying,
                Button or Toggle or Slider or TextField or BingoSlotUI => true,
                _ => false,
            }
            && !element.keysPass
            && !FillsWindow(element)
            && PlaceOn(element) is not null;
    }

    /// <summary>The nearest element in that direction.</summary>
    public Touchable? Next(Area from, Vector2 way, Func<Touchable, bool> isMeant) =>
        _elements
            .Where(element => isMeant(element) && WayTo(element, from, way) < float.PositiveInfinity)
            .MinBy(element => WayTo(element, from, way));

    /// <summary>The element that many steps on, in the order of reading. The first one follows the last.</summary>
    /// <param name="isInHalves">
    /// Whether all on the left comes before all on the right, as around the camp, where the room lies between them.
    /// </param>
    public Touchable? After(Touchable? element, int steps, bool isInHalves = false)
    {
        if (_elements.Count == 0)
            return null;
        List<Touchable> read =
        [
            .. _elements
                .OrderBy(one => isInHalves && AreaOf(one).Middle.X > CanvasFit.Width / 2)
                .ThenByDescending(static one => MathF.Round(AreaOf(one).Middle.Y / LineHeight))
                .ThenBy(static one => AreaOf(one).Middle.X),
        ];
        int place = element is null ? -1 : read.IndexOf(element);
        if (place < 0)
            return steps > 0 ? read[0] : read[^1];
        return read[(place + steps + read.Count) % read.Count];
    }

    public static Area AreaOf(Touchable element) => element.Object.Need<Box>().AreaOnCanvas;

    /// <summary>The area with the badges that stick out at its edges, but without a glow around it.</summary>
    public static Area SeenAreaOf(Touchable element)
    {
        Area area = AreaOf(element),
            seen = area;
        foreach (SceneObject part in element.Object.Children)
            if (part.IsActive && part.Get<Image>() is not null)
            {
                Area image = part.Need<Box>().AreaOnCanvas;
                bool isGlow = image.Size.X >= area.Size.X || image.Size.Y >= area.Size.Y;
                if (!isGlow && area.Touches(image))
                    seen = seen.With(image);
            }
        return seen;
    }

    /// <summary>
    /// How far an element lies in that direction. A distance aside counts more than one straight ahead, and elements
    /// that lie only aside come last. Infinite for those in another direction.
    /// </summary>
    static float WayTo(Touchable element, Area from, Vector2 way)
    {
        Area to = AreaOf(element);
        float ahead = Vector2.Dot(to.Middle - from.Middle, way);
        Vector2 gap = Vector2.Max(Vector2.Zero, Vector2.Max(to.Least - from.Most, from.Least - to.Most));
        (float along, float aside) = way.X != 0 ? (gap.X, gap.Y) : (gap.Y, gap.X);
        return ahead < LeastWay
            ? float.PositiveInfinity
            : ahead + AsideCosts * aside + (along == 0 && aside > 0 ? ElsewhereCosts : 0);
    }
}
