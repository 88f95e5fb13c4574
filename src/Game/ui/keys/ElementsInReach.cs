using System.Numerics;
using Engine;

/// <summary>All that a finger could press just now, on whichever screens, and which of it lies next to which.</summary>
public sealed class ElementsInReach
{
    const float LeastWay = 20,
        AsideCosts = 3,
        OtherRowCosts = 10_000,
        ElsewhereCosts = 20_000,
        LineHeight = 60,
        MostOfWindow = 0.6f;

    /// <summary>How much room a word needs inside the frame, whose line would cut it off otherwise.</summary>
    static readonly Vector2 _aroundWord = new(20, 14);

    readonly List<Touchable> _elements = [];

    public IReadOnlyList<Touchable> All => _elements;

    /// <summary>Null when it can't be pressed anywhere: locked, scrolled away, or behind something.</summary>
    public static Vector2? PlaceOn(Touchable? element)
    {
        // A press on a locked button may tell what it waits for.
        if (element is Button { isPressable: false } && element.Object.Get<LockedPress>() is { isForKeys: true } asked)
            element = asked;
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
                ICarryPlace { IsBare: true } => isCarrying,
                Button or Toggle or Slider or TextField or ICarryPlace => true,
                _ => false,
            }
            && !element.keysPass
            && !FillsWindow(element)
            && PlaceOn(element) is not null;
    }

    /// <summary>The nearest element in that direction. Sideways that is one of the same row, if there is any.</summary>
    public Touchable? Next(Area from, Vector2 way, Func<Touchable, bool> isMeant)
    {
        Button? wayOut = ButtonsForKeys.WayOut;
        return _elements.Where(element => isMeant(element) && Cost(element) < float.PositiveInfinity).MinBy(Cost);

        float Cost(Touchable element) => WayTo(ShownAreaOf(element), from, way, leadsOut: element == wayOut);
    }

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

    /// <summary>The lists in which it lies, the innermost first.</summary>
    public static IEnumerable<ScrollView> ListsAround(Touchable element)
    {
        for (
            ScrollView? list = element.Object.GetInParents<ScrollView>();
            list is not null;
            list = list.Object.Parent?.GetInParents<ScrollView>()
        )
            yield return list;
    }

    /// <summary>The area without what a list hides of it, since that may lie over a button beside the list.</summary>
    static Area ShownAreaOf(Touchable element)
    {
        Area area = AreaOf(element);
        foreach (ScrollView list in ListsAround(element))
            area = area.Cut(list.Object.Need<Box>().AreaOnCanvas);
        return area;
    }

    /// <summary>
    /// The area with the badges that stick out at its edges and the word below it, but without a glow around it.
    /// </summary>
    public static Area SeenAreaOf(Touchable element)
    {
        Area area = AreaOf(element),
            seen = area;
        foreach (SceneObject part in element.Object.Children)
            if (part.IsActive && part.Get<Text>() is { Value.Length: > 0 } word)
                seen = seen.With(WordOf(word));
            else if (part.IsActive && part.Get<Image>() is not null)
            {
                Area image = part.Need<Box>().AreaOnCanvas;
                bool isGlow = image.Size.X >= area.Size.X || image.Size.Y >= area.Size.Y;
                if (!isGlow && area.Touches(image))
                    seen = seen.With(image);
            }
        return seen;
    }

    /// <summary>The part of its box in which a text is read; some are wider than that.</summary>
    static Area WordOf(Text text)
    {
        Box box = text.Object.Need<Box>();
        Area room = box.AreaOnCanvas;
        Vector2 size = text.SizeIn(box.Size) * room.Size / Vector2.Max(box.Size, Vector2.One);
        size += 2 * _aroundWord;
        return new(room.Middle - size / 2, size);
    }

    /// <summary>
    /// How far an element lies in that direction. A distance aside counts more than one straight ahead, and elements
    /// that lie only aside come last. Infinite for those in another direction.
    /// </summary>
    /// <param name="leadsOut">
    /// For the way out of the screen. A player who goes on at the end of a row, and confirms, doesn't mean to leave.
    /// </param>
    static float WayTo(in Area to, in Area from, Vector2 way, bool leadsOut)
    {
        Vector2 apart = to.Middle - from.Middle,
            // 0 where the middle of one lies beside the other. Two whose edges overlap a little aren't in one row.
            off = Vector2.Max(Vector2.Zero, Vector2.Abs(apart) - Vector2.Max(to.Size, from.Size) / 2);
        bool isSideways = way.X != 0;
        (float along, float aside) = isSideways ? (off.X, off.Y) : (off.Y, off.X);
        float ahead = Vector2.Dot(apart, way);
        // Beside something high there may be several rows, and the way out is mostly in the last one.
        bool isInOwnRow = MathF.Abs(apart.Y) <= MathF.Min(to.Size.Y, from.Size.Y) / 2;
        // What lies in the same row isn't above, though its middle may be a little higher.
        if (ahead < LeastWay || (isSideways ? leadsOut && !isInOwnRow : isInOwnRow))
            return float.PositiveInfinity;
        float elsewhere =
            aside == 0 ? 0
            : along == 0 ? ElsewhereCosts
            // Up and down, the next row comes first, even if nothing in it lies straight ahead.
            : isSideways ? OtherRowCosts
            : 0;
        return ahead + AsideCosts * aside + elsewhere;
    }
}
