using System.Numerics;
using Engine;

/// <summary>
/// Knows which foe a click means: also one that has just stepped aside or fallen, since the hand is slower.
/// </summary>
sealed class ClickedFoes
{
    /// <summary>How far beside a foe a click still means it, in cells, since foes hop about.</summary>
    const float Rim = 0.15f;

    /// <summary>How far apart two clicks in one flurry of blows may lie, in cells.</summary>
    const float SamePlace = 0.75f;

    /// <summary>
    /// How long a click still means a foe that has fallen or moved on. Shots need their time, too, so this counts from
    /// there and not from the blow.
    /// </summary>
    const float GoneSeconds = 0.4f;

    /// <summary>The foe that was seen under a click last, and where in the world.</summary>
    Ref<Enemy> _struck;
    Vector2 _struckAt;

    /// <summary>Who has just fallen, where that was seen, and when. One shot may fell several.</summary>
    readonly List<(Ref<Enemy> Foe, Area Look, Grid? Cell, double At)> _fallen = [];

    /// <summary>The foe for which the last click was; null for anything else.</summary>
    Ref<Enemy>? _fought;

    static Clock Clock => Game.Current.Clock;

    /// <summary>Only a room that counts its foes can tell that none is left.</summary>
    public static bool MayBeLeft => GameManager.Instance.CurrentRoom is not { HasLivingEnemies: false };

    /// <summary>The foe that the click means; null for none. It is noted for the next click.</summary>
    /// <param name="now">A foe that the mouse has followed until now is meant, too.</param>
    /// <param name="isSame">Whether the mouse hasn't moved since the last click.</param>
    public Ref<Enemy>? Choose(Vector2 at, Vector2 now, Grid hero, bool isSame) => _fought = Find(at, now, hero, isSame);

    /// <summary>Call it when a click means no foe, whoever is seen there.</summary>
    public void ChooseNone() => _fought = null;

    public void Remember(Enemy fallen)
    {
        _fallen.RemoveAll(one => Clock.IsRealOver(one.At + GoneSeconds));
        Grid? cell = GridRepository.Instance.CellAt(fallen.Object.Position);
        _fallen.Add((fallen, fallen.Renderer.Bounds, cell, Clock.RealTime));
    }

    /// <summary>
    /// The foe at which the player points, or which has just left that place. Foes are taller than their cells; of
    /// several it is the one that he hits best.
    /// </summary>
    public static Enemy? At(Vector2 at, Grid hero)
    {
        const int Near = 3;
        Grid? pointed = GridRepository.Instance.CellAt(at);
        Enemy? found = null;
        float least = float.PositiveInfinity;
        foreach (Grid cell in new CellSquare(pointed, Near))
        {
            if (cell.GridEntity is not Enemy foe || !RoomController.IsEnemyValidCombatTarget(foe))
                continue;
            Area seen = foe.Renderer.Bounds;
            float far = Vector2.Distance(at, seen.Middle);
            bool isHit =
                Hits(seen, at)
                || foe.PrevGrid == pointed && foe.MoveSystem.HasMovedWithin(IsWayOut(hero, pointed) ? 0 : GoneSeconds);
            if (far < least && isHit)
                (found, least) = (foe, far);
        }
        return found;
    }

    Ref<Enemy>? Find(Vector2 at, Vector2 now, Grid hero, bool isSame)
    {
        if (isSame && _fought?.Now is { IsDie: false } fought && PlayerController.SideOf(fought, hero) is not null)
            return fought;
        if ((At(at, hero) ?? At(now, hero)) is { } seen)
        {
            (_struck, _struckAt) = (seen, at);
            return seen;
        }
        // The foe has just stepped aside, or fallen: then this was one blow too many, and leads nowhere.
        if (MayBeLeft && Game.Own<HeroBlows>().StillStrike)
        {
            if (isSame && _fought is not null)
                return _fought;
            if (Vector2.Distance(at, _struckAt) < SamePlace)
                return _struck;
        }
        Grid? pointed = GridRepository.Instance.CellAt(at);
        // Where the last one fell, a click is a step, but nobody means to go into lava.
        if (!MayBeLeft && pointed is not { IsTrapped: true })
            return null;
        foreach ((Ref<Enemy> foe, Area look, Grid? cell, double fellAt) in _fallen)
            if (
                !Clock.IsRealOver(fellAt + GoneSeconds)
                && (pointed == cell || !IsWayOut(hero, pointed) && Hits(look, at))
            )
                return foe;
        return null;
    }

    /// <summary>
    /// A click beside the hero may want to get away, into the gap that a foe has left, and out of the red the next one,
    /// too. Nobody flees into lava.
    /// </summary>
    static bool IsWayOut(Grid hero, Grid? pointed)
    {
        if (pointed is not { IsTrapped: false })
            return false;
        int distance = GridRepository.Instance.GetManhattanDistance(hero, pointed);
        bool isSafe = !DangerArea.LiesOn(pointed);
        return DangerArea.LiesOn(hero)
            ? distance <= 1 || distance == 2 && isSafe && pointed.IsFree
            : distance <= 1 && isSafe;
    }

    static bool Hits(Area seen, Vector2 at) => Vector2.Distance(at, Vector2.Clamp(at, seen.Least, seen.Most)) <= Rim;
}
