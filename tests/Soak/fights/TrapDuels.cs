using System.Numerics;
using Engine;

/// <summary>
/// A hero and a trap of each kind. Somebody who never strikes stands in a niche, and the hero can reach him only from
/// the cell that the trap threatens.
/// </summary>
/// <param name="distance">From the trap to that cell.</param>
sealed class TrapDuels(Template trap, int distance) : Duel(distance > 1 ? $"{trap.Name}, {distance} away" : trap.Name)
{
    const int Size = 13,
        HalfRail = 3,
        FarAway = 4;

    static readonly Vector2Int _threatened = new(Size / 2, Size / 2);

    Ref<SceneObject> _trap;

    /// <summary>Into which direction the trap strikes, for those that have one.</summary>
    Vector2Int Way
    {
        get
        {
            Vector3 way = trap.Get<TrapArrowWall>() is { wallTrapDirection: var faces }
                ? TrapArrowWall.GetDirectionVector(faces)
                : new((trap.Get<TrapSaw>()?.InitialDirection ?? SawDirection.Right).ToVector(), 0);
            return new((int)way.X, (int)way.Y);
        }
    }

    public static IEnumerable<Duel> All(Content content)
    {
        foreach (Template one in content.All<Template>())
            if (one.Get<TrapLauncher>() is not null)
            {
                yield return new TrapDuels(one, 1);
                yield return new TrapDuels(one, FarAway);
            }
            else if (one.Get<TrapSaw>() is not null)
                yield return new TrapDuels(one, HalfRail);
            else if (one.Get<Trap>() is not (null or TrapProjectile))
                yield return new TrapDuels(one, 0);
    }

    public override GameDriver Begin(int seed)
    {
        GameDriver driver = GameDriver.Start("ground", seed).LayFloor(Size, Size);
        Vector2Int aside = new(Way.y, Way.x),
            begins = _threatened - aside * 3,
            niche = _threatened + aside;
        driver.Put<Player>("warrior", begins.x, begins.y);
        RoomController room = BeginFight(driver);

        Enemy foe = driver.Put<Enemy>("sparring-foe", niche.x, niche.y);
        FoeDuels.Strengthen(foe);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        foreach (Vector2Int side in Grid.Sides)
            if (niche + side != _threatened)
                Lay(driver, "pillar", niche + side);
        if (trap.Get<TrapSaw>() is not null)
        {
            Lay(driver, PlateTo(driver, Way), _threatened - Way * HalfRail);
            Lay(driver, PlateTo(driver, Way * -1), _threatened + Way * HalfRail);
        }
        _trap = null;
        return driver;
    }

    /// <summary>Lays the trap anew when it is used up.</summary>
    public override void Step(GameDriver driver, WarningWatch watch)
    {
        if (_trap.Now is not { } laid)
            _trap = laid = Lay(driver, trap.Name, _threatened - Way * distance);
        if (laid.Get<Trap>() is not { ThisGrid: { } cell } flat)
            return;
        if (flat is { IsArmed: false } && cell.GridEntity is null)
            flat.ResetTrap(rearm: true);
        // A player sees where lava is, and which spikes are about to rise.
        if (flat is TrapLava || laid.Get<TrapLook>() is { } look && look.sprite.picture == look.ready)
            watch.Mark(cell.x, cell.y);
    }

    /// <summary>Makes a room around all cells, in which whatever needs a fight is awake.</summary>
    public static RoomController BeginFight(GameDriver driver)
    {
        RoomController room = driver.MakeRoom(RoomType.CombatNoSecret);
        GameManager game = GameManager.Instance;
        game.SetState(GameManager.GameState.InRun);
        game.CurrentRoom = room;
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        return room;
    }

    public static SceneObject Lay(GameDriver driver, string thing, Vector2Int place)
    {
        RoomController room = GameManager.Instance.CurrentRoom;
        SceneObject laid = driver.Content.Get<Template>(thing).Copy(room.Object, new(place.x, place.y));
        TileResolver.InitializeGridComponents(laid, driver[place.x, place.y], room);
        return laid;
    }

    static string PlateTo(GameDriver driver, Vector2Int way) =>
        driver
            .Content.All<Template>()
            .First(one =>
                one.Get<SawRedirector>()?.targetDirection.ToVector() is { } turn && turn == new Vector2(way.x, way.y)
            )
            .Name;
}
