using System.Numerics;
using Engine;

/// <summary>
/// A player with ordinary hands, who decides on what he saw a moment ago. He leaves the red as soon as he has seen it,
/// strikes in a rhythm, and goes to the nearest foe or pot.
/// </summary>
sealed class MeantHand(GameDriver driver, MeantDeeds deeds, Random chance, bool hasMouse)
{
    /// <summary>How long he takes from seeing something to pressing.</summary>
    public const double ReactionSeconds = GameDriver.HandSeconds;

    /// <summary>The mouse follows what it points at until so long before the click, since the view glides.</summary>
    public const double PointingSeconds = 0.2;

    const double TapSeconds = 0.09,
        SlowestTapSeconds = 0.3,
        SlowTaps = 0.1,
        StrikeSeconds = 0.38,
        StepSeconds = 0.3,
        Unevenness = 0.15;

    /// <summary>How long he relies on a step that is still due.</summary>
    const double TrustSeconds = 0.65;

    /// <summary>How long he waits for the hero to get to where he has sent him.</summary>
    const double PatienceSeconds = 1.5;

    /// <summary>One blow breaks a pot, so he doesn't strike it twice.</summary>
    const double SecondsToBreak = 3;

    readonly NearestWay _way = new();
    MeantPress? _held;
    Key _key;
    Vector2 _place;
    double _until,
        _next;

    double Now => driver.Game.Clock.RealTime;

    public void LetGo()
    {
        if (_held is not { } press)
            return;
        // First, since the game takes a step while the button goes up.
        press.EndedAt = Now;
        _held = null;
        if (hasMouse)
            driver.Lift(InputEvent.Mouse, _place);
        else
            driver.KeyUp(_key);
    }

    /// <param name="seen">The room as it was when he decided.</param>
    /// <param name="view">Where the camera looked when he pointed.</param>
    public void Step(SeenRoom seen, Vector2 view)
    {
        if (_held is not null)
        {
            if (Now >= _until)
                LetGo();
            return;
        }
        MeantPress? last = deeds.Presses is [.., var newest] ? newest : null;
        bool isStepDue = last is { Wish: Wish.Step or Wish.Flee, Outcome: null } && Now < last.At + TrustSeconds;
        if (Decide(seen, isStepDue ? last!.Goal : deeds.Cell, last) is { } press)
            Press(press, view);
    }

    MeantPress? Decide(SeenRoom seen, Grid own, MeantPress? last)
    {
        // A hero who was sent further may have waited for that red to end, and nobody sees at once that he has gone on.
        bool isInRed = seen.IsRed(own) && (last is not { Wish: Wish.Go } || seen.IsHeroInRed);
        if (isInRed && WayOut(seen, own) is { } away)
            return Mean(Wish.Flee, seen, own, away);
        if (Now < _next)
            return null;
        double pause = Now - (last?.At ?? double.NegativeInfinity);
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (
                NearestWay.At(own, x, y) is { } side
                && seen.IsTarget(side)
                && !(last is { Foe: null } && last.Goal == side && pause < SecondsToBreak)
            )
                return Mean(Wish.Strike, seen, own, key);
        bool isOnWay =
            last is { Wish: Wish.Go }
            && pause < PatienceSeconds
            && (last.Foe is { } foe ? seen.Foes.ContainsKey(foe) : seen.IsTarget(last.Goal));
        if (isOnWay)
            return null;
        Grid? goal = null;
        Key? way = _way.Find(own, IsBesideTarget, seen.IsRed, seen.IsFree);
        return way is not { } first || goal is null ? null
            : hasMouse ? new(Wish.Go, seen, own, goal, seen.FoeOn(goal), Now)
            : Mean(Wish.Step, seen, own, first);

        bool IsBesideTarget(Grid cell)
        {
            foreach ((_, int x, int y) in NearestWay.Ways)
                if (NearestWay.At(cell, x, y) is { } side && seen.IsTarget(side))
                    goal = side;
            return goal is not null;
        }
    }

    /// <summary>A step out of the red, or else the first of several; null when he is shut in.</summary>
    Key? WayOut(SeenRoom seen, Grid own) =>
        NearestWay.Aside(own, cell => !seen.IsRed(cell), seen.IsFree)
        ?? _way.Find(own, cell => !seen.IsRed(cell), isFree: seen.IsFree);

    MeantPress Mean(Wish wish, SeenRoom seen, Grid own, Key key)
    {
        _key = key;
        (_, int x, int y) = NearestWay.Ways.First(way => way.Key == key);
        Grid next = NearestWay.At(own, x, y)!; // Else that way wouldn't have been found.
        return new(wish, seen, own, next, wish == Wish.Strike ? seen.FoeOn(next) : null, Now);
    }

    void Press(MeantPress press, Vector2 view)
    {
        deeds.Add(press);
        _held = press;
        if (hasMouse)
        {
            _place = PlaceOf(press, view);
            press.Place = driver.Game.Drawing.Camera!.ToWorld(_place);
            driver.Touch(InputEvent.Mouse, _place);
        }
        else
            driver.KeyDown(_key);
        bool isSlow = chance.NextDouble() < SlowTaps;
        _until = press.At + (isSlow ? double.Lerp(TapSeconds, SlowestTapSeconds, chance.NextDouble()) : TapSeconds);
        _next =
            press.At
            + (press.Wish == Wish.Strike ? StrikeSeconds : StepSeconds)
                * double.Lerp(1 - Unevenness, 1 + Unevenness, chance.NextDouble());
    }

    /// <summary>Whoever strikes on doesn't move the mouse for as long as the foe is under it.</summary>
    Vector2 PlaceOf(MeantPress press, Vector2 view)
    {
        const float Trembling = 6,
            Width = 0.5f;
        float unitsPerCell = driver.Game.Drawing.Camera!.UnitsPerCell; // Each room is seen by one.
        Vector2 shake = new(chance.NextSingle() - 0.5f, chance.NextSingle() - 0.5f),
            resting = view + (_place - CanvasFit.Middle) / unitsPerCell;
        Area aim = press.Foe is { } foe
            ? press.Seen.Foes[foe]
            : new(new Vector2(press.Goal.x - 0.5f, press.Goal.y - 0.5f), Vector2.One);
        return press.Wish == Wish.Strike && aim.Contains(resting)
            ? _place + Trembling * shake
            : CanvasFit.Middle + (aim.Middle + Width * shake - view) * unitsPerCell;
    }
}
