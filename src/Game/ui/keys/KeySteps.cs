using System.Numerics;
using Engine;

/// <summary>
/// Finds the element to which a key leads the frame of <see cref="KeyCursor"/>. Mostly that is the nearest one in the
/// direction of the key. But where one press too many would cost the player something, the frame makes a detour, or
/// needs a second press.
/// </summary>
sealed class KeySteps
{
    const float DoubtSeconds = 0.25f,
        DoubtBy = 0.06f;

    readonly ElementsInReach _reach = new();
    readonly KeyReading _reading = new();

    /// <summary>The element that the last press would have reached, if it didn't need a second one.</summary>
    Touchable? _doubted;

    /// <summary>
    /// To be called when the frame has moved: then a first press towards an element no longer counts.
    /// </summary>
    public void Forget() => _doubted = null;

    /// <summary>Where the frame begins on a screen that prefers no element.</summary>
    public Touchable? First(Vector2 way)
    {
        _reach.Look();
        var middle = new Area(CanvasFit.Middle, default);
        return _reach.Next(middle, way, IsMeant) ?? _reach.All.FirstOrDefault(IsMeant);
    }

    /// <summary>
    /// The element that lies nearest to something that has gone, but neither the way out nor one that takes away what
    /// doesn't come back.
    /// </summary>
    public Touchable? Nearest(Area gone)
    {
        _reach.Look();
        Button? wayOut = ButtonsForKeys.WayOut;
        return _reach
            .All.Where(element =>
                IsMeant(element) && element != wayOut && element.Object.Get<Spends>() is not { comesLast: true }
            )
            .MinBy(element => Vector2.Distance(ElementsInReach.AreaOf(element).Middle, gone.Middle));
    }

    /// <inheritdoc cref="ElementsInReach.After"/>
    public Touchable? After(Touchable? element, int steps, bool isInHalves = false)
    {
        _reach.Look();
        return _reach.After(element, steps, isInHalves);
    }

    /// <summary>
    /// The next element, or null when there is none or it needs a second press. From another part of the screen, no
    /// sideways step leads to a button with <see cref="Spends.comesLast"/>, and one up or down goes by way of the
    /// screen's way out. Where there is none, a second press is needed. Where a <see cref="KeyRoute"/> has a first
    /// element, the frame goes by way of that one.
    /// </summary>
    public Touchable? Next(KeyStep step)
    {
        _reach.Look();
        if (_reach.Next(step.From, step.Way, IsMeant) is not { } next)
            return null;
        bool comesLast =
            next.Object.Get<Spends>() is { comesLast: true } && next.Object.Parent != step.At.Object.Parent;
        // A player who only goes on at the end of a row means neither that button nor the way out.
        if (comesLast && step.Way.X != 0 && ButtonsForKeys.WayOut is not null)
            return null;
        if (comesLast && !IsSecondPress(next, step, out bool isFirst))
        {
            if (ButtonsForKeys.WayOut is { } wayOut)
                return wayOut;
            if (isFirst && !Game.Current.Tweens.Has(next))
                next.Swell(DoubtBy, DoubtSeconds, next.Object.LocalScale.X).InRealTime();
            return null;
        }
        return
            next.Object.GetInParents<KeyRoute>() is { first: { } first } route
            && !step.At.Object.IsIn(route.Object)
            && ElementsInReach.PlaceOn(first) is not null
            ? first
            : next;
    }

    /// <summary>Scrolls what is read on the way to the next element; false when there is no such thing.</summary>
    public bool TryRead(KeyStep step, Touchable? next) => _reading.TryGoOn(step, next, _reach);

    /// <summary>
    /// The next place for something that is carried, or null when there is none or it needs a second press.
    /// </summary>
    public Touchable? NextPlace(Touchable carried, KeyStep step)
    {
        _reach.Look(isCarrying: true);
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        if (step.At == carried)
            return screen?.FirstPlaceForKeys(carried, step.Way) ?? _reach.Next(step.From, step.Way, Takes);
        Touchable? next = _reach.Next(step.From, step.Way, Takes);
        // A key that is still held from a first press is no surer than that.
        bool isStillDoubted = next == _doubted && step.IsRepeated;
        if (next is null || !isStillDoubted && screen?.IsDoubtfulForKeys(carried, next) != true)
            return next;
        if (IsSecondPress(next, step, out bool isFirst))
            return next;
        if (isFirst)
            (next as ICarryPlace)?.Refuse();
        return null;

        bool Takes(Touchable place) =>
            place.GetType() == carried.GetType() && place != step.At && place is not ICarryPlace { IsUnusable: true };
    }

    /// <summary>True when a key was pressed towards that element twice. Holding the key down doesn't count.</summary>
    /// <param name="isFirst">Whether this is the first press, after which the element shows that it needs two.</param>
    bool IsSecondPress(Touchable element, KeyStep step, out bool isFirst)
    {
        isFirst = element != _doubted;
        _doubted = element;
        return !isFirst && !step.IsRepeated;
    }

    static bool IsMeant(Touchable element) => element.Object.GetInParents<KeyRoute>() is not { onlyByTab: true };
}

/// <summary>One press of a key that leads the frame in a direction.</summary>
/// <param name="At">The element in the frame.</param>
/// <param name="From">Where the frame lies.</param>
/// <param name="IsRepeated">Whether the key is only held down.</param>
readonly record struct KeyStep(Touchable At, Area From, Vector2 Way, bool IsRepeated);
