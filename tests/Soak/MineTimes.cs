/*
 * Walks from the event list into the mine and takes three measurements: opening the entrance, a
 * second of standing still, and a chain of explosions. Calm and chain are repeated, and the best
 * round counts, so that a chance hiccup doesn't decide. For each chain Lay saves a new field and
 * reloads the floor, which replaces the room; that is why Field looks the generator up anew each
 * time.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the hidden mine costs: its way in when it first opens, a floor on which nothing happens, and bombs that set off
/// each other through the whole field.
/// </summary>
static class MineTimes
{
    /// <summary>
    /// Rounds per measurement, and the side of the square field. The side must stay odd, or the
    /// bombs no longer form a chequered pattern.
    /// </summary>
    const int Again = 5,
        Size = 7;

    [Trial(
        "--mine-times",
        "measures the way into the hidden mine, a calm floor, and a chain of bombs through all of it"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.StepUntil(
            static () => GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false },
            60
        );
        driver.Run(3);
        var shown = new ShownGame(driver);
        // He comes from the list.
        PopupCanvasManager.Instance.OpenEventModePopup();
        shown.Run(2);
        // The popup is opened for the time alone; the way in goes through ModeTrial below.
        double way = shown.Run(1, static () => Popups.Open<HiddenMineDungeonEnterPopupUI>());
        if (!driver.Ask(static _ => ModeTrial.Enter(GameModeType.StoneDaily, 1, 1)))
            throw new InvalidOperationException("no way into the mine");
        // The state alone isn't enough: the room must have a phase too before anything in it is
        // measured.
        driver.StepUntil(
            static () =>
                GameManager.Instance is { CurrentState: GameManager.GameState.InRun, onTransition: false } game
                && game.CurrentRoomPhase != GameManager.RoomPhase.None,
            30
        );
        driver.Run(12);
        (long calm, double chain) = (long.MaxValue, double.MaxValue);
        for (int i = 0; i < Again; i++)
        {
            // Counts what this thread allocates while the game is stepped directly, without
            // ShownGame. One round without a byte is enough to pass, since the least is kept.
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < Clock.StepsPerSecond; step++)
                driver.Game.Step();
            calm = Math.Min(calm, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        for (int i = 0; i < Again; i++)
        {
            // The last chain has used up the field, so each round needs a new one.
            Lay();
            chain = Math.Min(chain, shown.Run(4, static () => Field().Rocks[0].ForceBreakFromBlast()));
            // At most 7 of the 49 rocks may be left. More would mean that the chain broke off, and
            // its time would be too good.
            if (Field().Rocks.Count > Size)
                throw new InvalidOperationException($"{Field().Rocks.Count} rocks still stand");
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    wayMilliseconds = way,
                    calmBytesASecond = calm,
                    chainMilliseconds = chain,
                }
            )
        );
        return way < 30 && chain < 16 && calm == 0 ? 0 : 1;

        static HiddenMineRockGenerator Field() =>
            GameManager.Instance.CurrentRoom?.Object.Get<HiddenMineRockGenerator>()
            ?? throw new InvalidOperationException("he isn't in the mine");

        // Every second rock is a bomb, so that hardly one is out of reach.
        void Lay()
        {
            // Held on to so that the wait below can tell the new room from the old one.
            RoomController room = GameManager.Instance.CurrentRoom
                ?? throw new InvalidOperationException("he isn't in the mine");
            // Each floor has but one stone.
            HiddenMineLocalState.TryClearFloorAndAdvance();
            // The layout is saved in cells of the whole grid, so the place of the room is added to
            // the local corner.
            Vector2Int corner = room.roomData.gridPosition + Field().originLocalCell;
            // Cell i lies in column i % 7 and row i / 7, so i = 8 is one to the right and one up
            // from the corner, and a bomb. Because 7 is odd, the even numbers form a chequered
            // pattern: 25 bombs, one stone at i = 1 and 23 plain rocks. It must be saved before
            // the reload is requested.
            HiddenMineLocalState.SaveActiveFloorLayout([
                .. Enumerable
                    .Range(0, Size * Size)
                    .Select(i => new HiddenMineRockCellSave
                    {
                        x = corner.x + i % Size,
                        y = corner.y + i / Size,
                        isSpecial = i % 2 == 0,
                        content = (int)(
                            i % 2 == 0 ? HiddenMineSpecialContent.Bomb
                            : i == 1 ? HiddenMineSpecialContent.Stone
                            : HiddenMineSpecialContent.None
                        ),
                    }),
            ]);
            GameManager.Instance.RequestReloadHiddenMineFloor();
            // Until the reload takes hold the old room would pass the other conditions, so a
            // different room is asked for.
            driver.StepUntil(
                () =>
                    GameManager.Instance is { onTransition: false, CurrentRoom.IsAlive: true } game
                    && game.CurrentRoom != room,
                20
            );
            driver.Run(2);
        }
    }
}
