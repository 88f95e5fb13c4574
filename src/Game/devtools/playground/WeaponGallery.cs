using Engine;

/// <summary>A room for trying weapons: nothing hurts the hero, and for every foe that falls another comes.</summary>
public sealed class WeaponGallery : Component
{
    const int Columns = 9, Rows = 11;
    const float SecondsToNext = 1;

    public required Template hero, wall;
    public required Template[] foes;
    public required CameraController camera;
    public required RoomLook look;

    RoomController? _room;
    int _next;

    protected override void Created()
    {
        look.Lay(Columns, Rows);
        camera.Stage = look.Stage;
    }

    protected override void Started()
    {
        if (GameManager.Instance is not { } game || GridRepository.Instance?.GetGridAt(Columns / 2, 2) is not { } start) return;
        game.CurrentRoom = _room = Object.Add<RoomController>();
        for (int x = -1; x <= Columns; x++)
            for (int y = -1; y <= Rows; y++)
                if (x < 0 || y < 0 || x == Columns || y == Rows) wall.Copy(Object, new(x, y));
        Player made = hero.Copy(Object).Get<Player>() ?? throw new InvalidOperationException($"{hero} is no hero.");
        GameManager.AllPlayers.Add(made);
        made.PlayerInitializeFromRuntime(start, preserveCombatVitals: false);
        made.HealthSystem?.SetCheatImmortal(true);
        camera.PrepareFollowTargetImmediate(made.Object);
        foreach (Template _ in foes) Bring();
    }

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events) events.OnEnemyDied += Replace;
    }

    protected override void Disabled()
    {
        if (EventManager.Instance is { } events) events.OnEnemyDied -= Replace;
    }

    void Replace(Enemy fallen) => After(SecondsToNext, Bring);

    void Bring()
    {
        int place = _next++ % foes.Length;
        Grid? cell = GridQuery.GetAvailableGridAround(GridRepository.Instance?.GetGridAt(place * 3 % Columns, Rows - 2 - place * 2 % 6), 3);
        if (Pool.Get(foes[place], default).Get<Enemy>() is { } foe && foe.Initialize(cell)) _room?.RegisterSpawnedEnemy(foe, countTowardsClear: false);
    }
}
