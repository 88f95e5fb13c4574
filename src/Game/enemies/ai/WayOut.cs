using System.Runtime.InteropServices;
using Engine;

/// <summary>
/// What is left to the hero. He can leave each blow alone and get around each foe alone, but several at once could
/// close every way out. So a foe asks here before it steps or strikes.
/// </summary>
static class WayOut
{
    /// <summary>A broad blow strikes three cells, so with fewer than this nobody could leave it.</summary>
    const int LeastRoom = 4;

    /// <summary>
    /// Whoever has stepped out of the red looks around first, and then has time for a blow of his own. Otherwise each
    /// flight would end in the next red, and nobody could do anything but flee.
    /// </summary>
    const float RespiteSeconds = 0.7f;

    /// <summary>Within that time after his cell has turned red, a player who flees is on his way.</summary>
    const float FleeingSeconds = 0.7f;

    /// <summary>Whoever stays for longer where only one cell leads out doesn't want to leave.</summary>
    const float LongestStaySeconds = 4;

    /// <summary>Whether the player couldn't find a way out of the red any more if those cells turned red now.</summary>
    /// <param name="isImpatient">
    /// The foe has waited for long, and no longer spares whoever has stayed in the red or in a dead end.
    /// </param>
    public static bool IsClosedByBlow(Grid hero, List<Grid> marked, bool isImpatient)
    {
        Clock clock = Game.Current.Clock;
        if (Red.LiesOn(hero))
            return !(isImpatient && Red.LayOn(hero, clock.RealTime - FleeingSeconds))
                && TakesNearestSafe(hero, CollectionsMarshal.AsSpan(marked));
        if (!marked.Contains(hero))
            return false;
        return Game.Own<LastFlight>().IsWithin(clock, RespiteSeconds)
            || !isImpatient && LeadsAstray(hero, marked)
            || FurtherSteps(hero, marked, avoidsOthers: true) is null
                && (!isImpatient || FurtherSteps(hero, marked, avoidsOthers: false) is not null);
    }

    /// <summary>Whether that step would take a hero's last way out, or nearly all of his room.</summary>
    public static bool IsClosedByStep(Character walker, Grid next) =>
        GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && player != walker
        && (TakesLastWay(walker, next, player, hero) || ClosesPocket(walker, next, player, hero));

    /// <summary>
    /// Whether no cell around the hero is free, and that foe is one of several who stand there: a dash, a call or his
    /// own step may have closed the ring.
    /// </summary>
    public static bool IsClosedAround(Character foe) =>
        foe is { ThisGrid: { } own } and not EnemyBoss
        && GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } hero } player
        && own.StepsTo(hero) == 1
        && IsAnotherNear(player, hero, foe)
        && !HasOtherWay(hero, own, outOfRed: false);

    /// <summary>
    /// How many steps more than one lead from there out of the marked cells; null when none do.
    /// </summary>
    /// <param name="avoidsOthers">Neither leads through the red of others nor ends there.</param>
    public static int? FurtherSteps(Grid from, List<Grid> marked, bool avoidsOthers)
    {
        foreach ((Grid cell, int steps) in CellsInReach.From(from, avoidsRed: avoidsOthers))
            if (!marked.Contains(cell))
                return steps - 1;
        return null;
    }

    /// <summary>
    /// Whether the only way beside the hero that leads out of those cells lies in the red of others. He would flee into
    /// their blow, though a longer way led out of both.
    /// </summary>
    static bool LeadsAstray(Grid hero, List<Grid> marked)
    {
        bool isFound = false;
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (Character.Ahead(hero, side) is { IsFree: true } way && !marked.Contains(way))
            {
                if (!Red.LiesOn(way))
                    return false;
                isFound = true;
            }
        return isFound;
    }

    /// <summary>
    /// Nobody takes the last free cell beside a hero, or he couldn't leave any blow. Only whoever stays there for long
    /// is fetched by one of them, or he could shoot from there at leisure. Once he stands in the red, the nearest cells
    /// outside of it are kept free: his player has already decided to go to one, and would strike instead. Where he has
    /// to go through the red, that way is kept free, too.
    /// </summary>
    static bool TakesLastWay(Character walker, Grid next, Player player, Grid hero)
    {
        if (player.ConditionHandler.HasStatus(StatusType.Root))
            return false;
        bool isInRed = Red.LiesOn(hero);
        if (isInRed && TakesNearestSafe(hero, next))
            return true;
        return next.StepsTo(hero) == 1
            && (
                isInRed && !HasOtherWay(hero, next, outOfRed: true)
                || !HasOtherWay(hero, next, outOfRed: false)
                    && (IsAnotherNear(player, hero, walker) || player.MoveSystem.HasMovedWithin(LongestStaySeconds))
            );
    }

    /// <summary>
    /// Whether that step would leave the hero so little room that a single blow fills it. Whoever is the first to come
    /// so near may do that, or nobody would fight him in a narrow place.
    /// </summary>
    static bool ClosesPocket(Character walker, Grid next, Player player, Grid hero)
    {
        return walker is not EnemyBoss
            && next.StepsTo(hero) < LeastRoom
            && IsAnotherNear(player, hero, walker)
            && HasRoom(without: null)
            && !HasRoom(without: next);

        bool HasRoom(Grid? without)
        {
            int room = 1;
            foreach (var _ in CellsInReach.From(hero, without: without, leaving: walker))
                if (++room == LeastRoom)
                    return true;
            return false;
        }
    }

    /// <summary>
    /// Around a hero who stays where he is, only who stands beside him counts: the others wait there for the same cell,
    /// and each would keep the next one from taking it.
    /// </summary>
    static bool IsAnotherNear(Player player, Grid hero, Character walker)
    {
        int near = player.MoveSystem.HasMovedWithin(LongestStaySeconds) ? 2 : 1;
        for (int x = -near; x <= near; x++)
        for (int y = Math.Abs(x) - near; y <= near - Math.Abs(x); y++)
            if (
                GridRepository.Instance.GetGridAt(hero.x + x, hero.y + y)?.GridEntity is Enemy { IsDie: false } foe
                && foe != walker
            )
                return true;
        return false;
    }

    /// <summary>
    /// Whether another cell beside the hero is free. One that a foe is just leaving counts, or all who stand around him
    /// would step back together.
    /// </summary>
    static bool HasOtherWay(Grid hero, Grid taken, bool outOfRed)
    {
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                Character.Ahead(hero, side) is { } way
                && way != taken
                && (way.IsFree || IsBeingLeft(way))
                && !(outOfRed && Red.LiesOn(way))
            )
                return true;
        return false;
    }

    static bool IsBeingLeft(Grid cell) =>
        cell is { IsWalkable: true, ReservedBy: null, GridEntity: Enemy { IsLeavingGrid: true } foe }
        && foe.PrevGrid == cell;

    /// <summary>
    /// Whether one of those cells is among the nearest free ones without red. The player has already decided on one of
    /// these, and doesn't see in time that it turns red, too, or that somebody takes it.
    /// </summary>
    static bool TakesNearestSafe(Grid hero, params ReadOnlySpan<Grid> taken)
    {
        int most = int.MaxValue;
        foreach ((Grid cell, int steps) in CellsInReach.From(hero))
        {
            if (steps > most)
                return false;
            if (Red.LiesOn(cell))
                continue;
            if (taken.Contains(cell))
                return true;
            most = steps;
        }
        return false;
    }
}
