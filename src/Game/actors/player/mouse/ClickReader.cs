using System.Numerics;
using Engine;

/// <summary>
/// Finds out where in the room a click was, and so what it means. Fights are quicker than hands, so that is what the
/// player saw there a moment ago.
/// </summary>
sealed class ClickReader
{
    /// <summary>How far the mouse moves in a hand that tries to keep still, in canvas units.</summary>
    const float Trembles = 12;

    /// <summary>Where the camera was while the hand couldn't follow it yet, the oldest view first.</summary>
    readonly Queue<(double At, Vector2 Place, float UnitsPerCell)> _views = new();

    readonly FoeTraces _traces = new();

    /// <summary>Where the last click was, on the canvas.</summary>
    Vector2 _place;

    /// <summary>What the last click meant; null once the mouse points elsewhere.</summary>
    ClickMeaning? _last;

    static Clock Clock => Game.Current.Clock;

    /// <summary>Call it in each step.</summary>
    public void RememberView(Camera camera)
    {
        _traces.Remember(camera);
        _views.Enqueue((Clock.RealTime, camera.Object.Position, camera.UnitsPerCell));
        while (Clock.IsRealOver(_views.Peek().At + HandSpeed.ViewSeconds))
            _views.Dequeue();
    }

    public void ForgetViews()
    {
        _views.Clear();
        _traces.Forget();
    }

    /// <summary>Call it once the mouse points elsewhere: the next click doesn't go on with the last one.</summary>
    public void ForgetClick() => _last = null;

    /// <summary>
    /// Takes a click, with which the next one may go on. Returns what it means; null where there is no floor.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    public ClickMeaning? Take(Vector2 place, RoomView view)
    {
        if (Vector2.Distance(place, _place) >= Trembles)
        {
            Game.Own<RestingHands>().LookUp();
            ForgetClick();
        }
        RoomClick click = ClickAt(place, view);
        ClickMeaning? meaning = ClickMeaning.Of(click);
        (_last, _place) = (meaning, place);
        // Scenery answers right away, since the hero may be too far off to hit it.
        if (meaning is not { IsBlow: true })
            SeenThings.SceneryAt(click.Seen)?.Try(click.Seen);
        return meaning;
    }

    /// <summary>
    /// The click at the place that the player saw when deciding to click. While there are foes, the view moves in fits
    /// and starts. On a calm walk it glides, and the hand goes with it: then only a thing counts that was seen there.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    public RoomClick ClickAt(Vector2 place, RoomView view)
    {
        Vector2 now = view.Camera.ToWorld(place);
        RoomClick click = new(now, now, view.Hero, view.Own, _last, Glance.Now);
        if (!_views.TryPeek(out (double At, Vector2 Place, float UnitsPerCell) before))
            return click;
        RoomClick seen = click with { Seen = before.Place + (place - CanvasFit.Middle) / before.UnitsPerCell };
        if (!PlayerController.MayFight)
            return WasOnThing(seen) && !ClickedCell.IsAtGate(click) ? seen : click;
        seen = seen with { Passed = _traces.Find(place, seen.Cell) };
        // A player who clicks beside the hero wants him to step there, even if the hero was seen there a moment ago.
        return IsOnHeroAlone(seen) ? click : seen;
    }

    /// <summary>
    /// Whether a thing was seen there, and floor is there now. A mouse that rests comes upon things that nobody means.
    /// </summary>
    static bool WasOnThing(RoomClick seen) =>
        seen.Last is null && SeenThings.At(seen.Now) is null && SeenThings.At(seen.Seen) is not null;

    /// <summary>
    /// Whether the click is on the hero and not on a foe whose picture reaches into his cell. Such foes don't count
    /// while something is about to land on him.
    /// </summary>
    static bool IsOnHeroAlone(RoomClick click) =>
        click.Cell == click.Own && (click.Hero.IsEndangered || SeenFoes.At(click.Seen) is null);
}
