using System.Numerics;
using Engine;

/// <summary>In a room everybody stands where he seems to, and everything can be reached.</summary>
sealed class RoomRules
{
    static GameManager Play => GameManager.Instance;
    static bool IsFight => Whereabouts.IsInRun && Play.Mode is null && !Play.InGamePlayPauseCheck();
    static Player? Hero => Play.ActivePlayer is { IsDie: false } hero ? hero : null;

    /// <summary>What the hero can walk to, or break his way to.</summary>
    readonly HashSet<Grid> _reached = [];
    Grid? _from;

    /// <summary>What was hurt last, and when.</summary>
    (int Life, double At) _lastBlow;
    Grid? _lastCell;

    [Rule("play goes on when nothing is open", 12)]
    public string? GoesOn(GameManager play) =>
        Whereabouts.IsInRun
        && play.InGamePlayPauseCheck()
        && UIManager.Instance.CurrentOpenPopup is null
        && !TransitionCanvasManager.Instance.IsResultPanelVisible()
            ? Whereabouts.Describe()
            : null;

    [Rule("time runs as fast as ever once slow motion is over", 8)]
    public string? Time(GameManager play) =>
        play.Object.Game.Clock.Scale != 1 && UIManager.Instance.CurrentOpenPopup is null
            ? $"It runs at {play.Object.Game.Clock.Scale}"
            : null;

    [Rule("whoever lives has a cell of his own", 4)]
    public string? OwnCell(Character one) =>
        IsFight && Lives(one) && one.ThisGrid?.GridEntity != one
            ? $"On {one.ThisGrid} is {one.ThisGrid?.GridEntity}, he is {one.CurrentState}"
            : null;

    [Rule("whoever rests is seen on his cell", 2)]
    public string? SeenOnCell(Character one) =>
        IsFight
        && Lives(one)
        && one is { CurrentState: CharacterState.Idle, ThisGrid: { } cell } and not EnemyBoss
        && Vector2.Distance(one.Object.Position, new(cell.x, cell.y)) > 0.3f
            ? $"He is seen at {one.Object.Position} and stands on {cell}"
            : null;

    /// <summary>Some strike once more before. When their blows are slowed, that takes them more than 5 s.</summary>
    [Rule("whoever has no life left dies", 8)]
    public string? Dies(Enemy foe) => IsFight && Lives(foe) && foe.CurrentHp <= 0 ? $"He is {foe.CurrentState}" : null;

    [Rule("nobody has more life than he can have", 1)]
    public string? MostLife(Player hero) => hero.CurrentHp > hero.MaxHp ? $"{hero.CurrentHp} of {hero.MaxHp}" : null;

    [Rule("the hero can act again after a while", 12)]
    public string? Acts(Player hero)
    {
        // Whoever flees far is always moving, but from cell to cell.
        Grid? last = _lastCell;
        _lastCell = hero.ThisGrid;
        return
            IsFight
            && Lives(hero)
            && hero.CurrentState is not CharacterState.Idle and not CharacterState.Attacking
            && hero.ThisGrid == last
            ? $"He is {hero.CurrentState}"
            : null;
    }

    [Rule("a fight goes on", 1)]
    public string? Fight(RoomController room)
    {
        const double LongestSeconds = 40;
        double now = room.Object.Game.Clock.RealTime;
        int life = (Hero?.CurrentHp ?? 0) + room.SpawnedEnemies.Where(Lives).Sum(static foe => foe.CurrentHp);
        if (life != _lastBlow.Life || !IsFight || room.IsCleared)
            _lastBlow = (life, now);
        return now - _lastBlow.At > LongestSeconds
            ? $"Nobody hurts anybody: {RoomFights.FoesLeft(room)}, {Whereabouts.Describe()}"
            : null;
    }

    [Rule("a room without foes is cleared, and has an open way out", 8)]
    public string? WayOut(RoomController room) =>
        !IsFight || room.IsWaveBattleRoom || !room.IsCombatRoomType ? null
        : !room.IsCleared
            ? room.SpawnedEnemies.Any(static foe => Lives(foe) && foe.CountTowardsClear) ? null
                : $"It isn't cleared: {RoomFights.FoesLeft(room)}"
        : room.portals.Count == 0 || WaysOn.Exit(room) is not null ? null
        : "No way is open";

    [Rule("each way, chest, altar, person and thing can be reached", 4)]
    public string? Reached(Component one) =>
        !IsFight
        || Play.CurrentRoom is not { } room
        || Hero is not { CurrentState: CharacterState.Idle, ThisGrid: { } from }
        || PlaceOf(one) is not { } cell
        || room.IsClosedSecretZone(cell)
        || Reach(from).Contains(cell)
            ? null
            : $"{cell} can't be reached from {from}";

    [Rule("the hero can get to each foe", 20)]
    public string? Met(Enemy foe) =>
        IsFight
        && Lives(foe)
        && foe is { CountTowardsClear: true, ThisGrid: { } cell }
        && Hero?.ThisGrid is { } from
        && Play.CurrentRoom?.IsClosedSecretZone(cell) == false
        && !Grid.Sides.Any(side =>
            Reach(from).Contains(GridRepository.Instance.GetGridAt(cell.x + side.x, cell.y + side.y))
        )
            ? $"He is on {cell}, and the hero on {from}"
            : null;

    [Rule("the hero isn't hidden behind something on the screen", 3)]
    public string? Seen(Player hero)
    {
        Game game = hero.Object.Game;
        if (!IsFight || UIManager.Instance.CurrentOpenPopup is not null || game.Drawing.Camera is not { } camera)
            return null;
        Vector2 place = camera.ToCanvas(hero.Object.Position + new Vector2(0, 0.3f));
        return !game.Screens.Window.Cut(new(place, new(1))).Size.Equals(new Vector2(1)) ? $"He is outside, at {place}"
            : game.Screens.Under(place)?.GetInParents<Button>() is { } button && !ElementsInReach.FillsWindow(button)
                ? $"He is behind {button.Object.Name}"
            : null;
    }

    static bool Lives(Character one) =>
        one is { IsAlive: true, IsDie: false, IsActive: true } and not Enemy { IsVanished: true };

    static Grid? PlaceOf(Component one) =>
        one switch
        {
            Portal { IsOpen: true } way => way.ThisGrid,
            Chest or NPC => ((GridEntity)one).ThisGrid,
            BlessingAltarController altar => altar.GuideGrid,
            ItemEntity { thisItemData: not null } => GridRepository.Instance.GetGridAt(
                (int)MathF.Round(one.Object.Position.X),
                (int)MathF.Round(one.Object.Position.Y)
            ),
            _ => null,
        };

    HashSet<Grid> Reach(Grid from)
    {
        if (_from == from)
            return _reached;
        _from = from;
        _reached.Clear();
        _reached.Add(from);
        var open = new Queue<Grid>([from]);
        while (open.TryDequeue(out Grid? at))
            foreach (Vector2Int side in Grid.Sides)
                if (
                    GridRepository.Instance.GetGridAt(at.x + side.x, at.y + side.y)
                        is { GridTile.ThisTerrainType: not TerrainType.Hole } next
                    && _reached.Add(next)
                    && next.GridEntity
                        is not GridFeature { FeatureBreakType: BreakType.UnBreakable or BreakType.Interact }
                )
                    open.Enqueue(next);
        return _reached;
    }
}
