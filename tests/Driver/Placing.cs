using Engine;

/// <summary>Puts floors, rooms, heroes, foes and blessings where a test needs them.</summary>
public static class Placing
{
    /// <summary>Plain floor of that size in place of the whole room, for tests that need its edges.</summary>
    public static GameDriver LayFloor(this GameDriver driver, int columns, int rows)
    {
        driver.Find<PlainFloor>().Lay(columns, rows);
        // A plain floor belongs to no stage, so foes are as strong as their own numbers say.
        driver.Manager<SaveLoadDataManager>().Progress.currentStage = StageType.None;
        return driver;
    }

    /// <summary>Puts a copy of the template on that cell. The first hero is the one that the keys lead.</summary>
    /// <param name="prepare">Changes the copy before its life begins.</param>
    public static T Put<T>(this GameDriver driver, string template, int x, int y, Action<T>? prepare = null)
        where T : Component
    {
        SceneObject made = Pool.Get(driver.Content.Get<Template>(template), new(x, y));
        T thing = made.Get<T>() ?? throw new ArgumentException($"{template} is no {typeof(T).Name}.");
        prepare?.Invoke(thing);
        if (thing is Player hero)
            Welcome(hero, driver[x, y]);
        else if (thing is IGridEntity body && !body.Initialize(driver[x, y]))
            throw new InvalidOperationException($"{template} can't stand on {driver[x, y]}.");
        return thing;
    }

    /// <summary>
    /// Puts a character on that cell that has only these parts, and those that every character needs.
    /// </summary>
    public static T Put<T>(this GameDriver driver, T thing, int x, int y, params Component[] parts)
        where T : Component, IGridEntity
    {
        if (!driver.Make(thing, parts).Initialize(driver[x, y]))
            throw new InvalidOperationException($"{thing} can't stand on {driver[x, y]}.");
        return thing;
    }

    /// <summary>As <see cref="Put{T}(GameDriver, T, int, int, Component[])"/>, but on no cell.</summary>
    public static T Make<T>(this GameDriver driver, T thing, params Component[] parts)
        where T : Component
    {
        var at = new SceneObject(typeof(T).Name) { IsOn = false };
        foreach (Component part in parts)
            at.Add(part);
        at.Add(thing);
        if (thing is Character)
            Bodies.Complete(at);
        at.IsOn = true;
        return thing;
    }

    /// <summary>The first hero wins the blessing, and lays it on that slot of the board.</summary>
    public static BlessInstance Lay(this GameDriver driver, int slot, BlessInstance blessing)
    {
        BlessInstance?[,] board = driver.Find<BingoManager>().GetCurrentBoardState();
        board.Put(slot, blessing);
        driver
            .Manager<BlessManager>()
            .ConfirmBlessingPlacement(driver.Manager<GameManager>().ActivePlayer, blessing, removedBless: null, board);
        return blessing;
    }

    /// <summary>Makes an empty room around all cells. From now on the hero is in it.</summary>
    public static RoomController EnterRoom(this GameDriver driver) =>
        driver.Manager<GameManager>().CurrentRoom = new SceneObject("Room").Add(new RoomController());

    /// <summary>Makes an empty room of that kind around all cells.</summary>
    public static RoomController MakeRoom(this GameDriver driver, RoomType type, int floor = 3) =>
        driver.Make(new RoomController { roomData = new(default, type, StageManager.ROOM_SIZE, 0, floor) });

    static void Welcome(Player hero, Grid cell)
    {
        GameManager.AllPlayers.Add(hero);
        hero.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        if (!hero.RuntimeInitializationSucceeded)
            throw new InvalidOperationException($"{hero} can't stand on {cell}.");
        CameraController.Instance.PrepareFollowTargetImmediate(hero.Object);
    }
}
