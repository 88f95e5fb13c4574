using Audio.BGM;
using Engine;

/// <summary>A room for developers: whatever the plan names stands on its cells, and fights if it can.</summary>
public sealed class Playground : Component
{
    const float SecondsToMourn = 3;
    const int Gold = 1200,
        Keys = 3,
        Pickaxes = 9;

    public required PlaygroundPlan plan;
    public required RoomLook look;
    public required CameraController camera;

    RoomController _room = null!; // Made in Created.

    int Columns => plan.floor[0].Length;
    int Rows => plan.floor.Length;

    /// <summary>Lets the player play this hero from now on.</summary>
    public void Welcome(Player hero, Grid cell)
    {
        GameManager.AllPlayers.Add(hero);
        hero.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        camera.PrepareFollowTargetImmediate(hero.Object);
        EventManager.Instance.OnPlayerSpawned?.Invoke(hero);
        // No run ends here that would lead back to the camp, so the scene begins anew.
        hero.HealthSystem.OnDied += () =>
        {
            if (hero.IsDie)
                After(SecondsToMourn, () => Game.Scenes.Load(Game.Scenes.ActiveName!)); // The one with this playground.
        };
    }

    protected override void Created()
    {
        Bgm.Raise(BgmEvent.EnterRoom, new(RoomType.CombatNoSecret, StageType.Prison));
        look.Lay(Columns, Rows);
        camera.Stage = look.Stage;
        new SceneObject("Ground", Object).Add(new PlainFloor { columns = Columns, rows = Rows });
        GridRepository cells = Game.Of<GridRepository>();
        _room = Object.Add<RoomController>();
        GameManager.AllPlayers.Clear();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Runtime.inventory.gold = Gold;
        save.Runtime.inventory.keys = Keys;
        save.Runtime.inventory.pickaxes = Pickaxes;
        for (int row = 0; row < Rows; row++)
        for (int x = 0; x < Columns; x++)
            if (plan.legend.TryGetValue(plan.floor[row][x].ToString(), out Template? thing))
                Place(thing.Copy(Object, new(x, Rows - 1 - row)), cells.GetGridAt(x, Rows - 1 - row)!); // Laid above.
    }

    protected override void Started()
    {
        GameManager game = GameManager.Instance;
        game.CurrentRoom = _room;
        // The foes wait for the hero's first move.
        game.SetRoomPhase(GameManager.RoomPhase.Entry);
    }

    void Place(SceneObject thing, Grid cell)
    {
        if (thing.Get<Player>() is { } hero)
            Welcome(hero, cell);
        else
            thing.Get<GridEntity>()?.Initialize(cell);
        if (thing.Get<Enemy>() is not { } enemy)
            return;
        enemy.enemyData = enemy.entry;
        _room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
    }
}
