using System.Diagnostics;

/// <summary>Digs in the hidden mine, at any of its rocks.</summary>
sealed class MineDigger(GameDriver driver, Random chance)
{
    public static HiddenMineRockGenerator Field =>
        GameManager.Instance.CurrentRoom?.Object.Get<HiddenMineRockGenerator>()
        ?? throw new InvalidOperationException("he isn't in the mine");

    /// <summary>Goes from the camp into the mine.</summary>
    public void Enter()
    {
        driver.StepUntil(() => GameManager.Instance.CanStartSpecialModeFromLobby(GameModeType.StoneDaily, out _), 60);
        if (!driver.Ask(static _ => ModeTrial.Enter(GameModeType.StoneDaily, 1, 1)))
            throw new InvalidOperationException("no way into the mine");
        driver.StepUntil(static () => Whereabouts.IsInRun, 30);
    }

    /// <summary>Strikes a rock. Returns how many milliseconds the game needed for it.</summary>
    public double Dig()
    {
        IReadOnlyList<MineWallFeature> rocks = Field.Rocks;
        if (!rocks.Any(static rock => rock.SpecialContent == HiddenMineSpecialContent.Stone))
            throw new InvalidOperationException("there is no stone");
        Player hero = GameManager.Instance.ActivePlayer;
        MineWallFeature rock = rocks[chance.Next(rocks.Count)];
        hero.GridClear();
        hero.SetGrid(GridRepository.Instance.GetGridInDirection(rock.ThisGrid, Direction.Down));
        hero.Direction = Direction.Up;
        long before = Stopwatch.GetTimestamp();
        rock.TakeDamage(new() { Attacker = hero.Object, IsPlayerNormalAttack = true });
        double milliseconds = Stopwatch.GetElapsedTime(before).TotalMilliseconds;
        driver.Run(chance.Next(3) * 0.2f);
        return milliseconds;
    }

    /// <summary>Goes to the next floor. The stone of this one must have been found.</summary>
    public void GoDown()
    {
        RoomController? before = GameManager.Instance.CurrentRoom;
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        HiddenMineLocalState.TryClearFloorAndAdvance();
        GameManager.Instance.RequestReloadHiddenMineFloor();
        driver.StepUntil(
            () =>
                GameManager.Instance is { onTransition: false, CurrentRoom.IsAlive: true } game
                && game.CurrentRoom != before,
            20
        );
    }
}
