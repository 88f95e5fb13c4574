using Engine;

/// <summary>
/// The empty ground as a room in which a hero fights somebody who can't die. Traps are put on its cells.
/// </summary>
sealed class TrapRoom : IDisposable
{
    public TrapRoom(string hero = "warrior", int x = 4, int y = 4, bool isFighting = true)
    {
        Room = Driver.MakeRoom(RoomType.CombatNoSecret);
        Hero = Driver.Put<Player>(hero, x, y);
        Foe = Driver.Put<Enemy>("sparring-foe", 8, 8);
        Hero.HealthSystem.OnDamaged += _ => Hits++;
        Hero.HealthSystem.OnBlocked += _ => Hits++;
        Room.RegisterSpawnedEnemy(Foe, countTowardsClear: true);
        GameManager game = GameManager.Instance;
        game.SetState(GameManager.GameState.InRun);
        game.CurrentRoom = Room;
        game.SetRoomPhase(isFighting ? GameManager.RoomPhase.Active : GameManager.RoomPhase.Entry);
    }

    public GameDriver Driver { get; } = GameDriver.Start();
    public RoomController Room { get; }
    public Player Hero { get; }
    public Enemy Foe { get; }

    /// <summary>How often the hero was hit, also when he could block it.</summary>
    public int Hits { get; private set; }

    public T Put<T>(string trap, int x, int y)
        where T : Trap
    {
        SceneObject thing = Pool.GetIn(Driver.Content.Get<Template>(trap), Room.Object);
        thing.Position = new(x, y);
        TileResolver.InitializeGridComponents(thing, Driver[x, y], Room);
        return thing.Get<T>() ?? throw new ArgumentException($"{trap} is no {typeof(T).Name}.");
    }

    public void WalkTo(int x, int y)
    {
        if (!Hero.PerformMoveAction(Driver[x, y]))
            throw new InvalidOperationException($"The hero can't go to ({x}, {y}).");
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Idle, 1);
    }

    public void Dispose() => Driver.Dispose();
}
