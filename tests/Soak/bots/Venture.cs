/// <summary>Leads a hero through a run, room by room, until he has won or fallen.</summary>
/// <param name="looking">In how many of 100 seconds he pays attention to warnings.</param>
sealed class Venture(GameDriver driver, Random chance, int looking)
{
    const double LongestRoomSeconds = 360;

    readonly GameManager _game = driver.Find<GameManager>();
    readonly Visitor _visitor = new(driver, chance) { IsSensible = true };
    Player? _hero;

    /// <summary>Counted from 1.</summary>
    int _floor;

    /// <summary>Who has hit the hero last.</summary>
    string _feller = "nobody";

    /// <summary>How much health the boss has left, from 1 to 0.</summary>
    double _bossLeft = 1;

    /// <summary>Called with the hero before each room.</summary>
    public Action<Player>? Entered { get; init; }

    public bool IsWon { get; private set; }

    /// <summary>How long the last boss has lived since the hero came into his room.</summary>
    public double BossSeconds { get; private set; }

    /// <summary>How much health each foe has cost him, and traps, in whole health bars.</summary>
    public Dictionary<string, double> Lost { get; } = [];

    static bool IsOver => HasFallen || TransitionCanvasManager.Instance.IsResultPanelVisible();
    static bool HasFallen => PopupCanvasManager.Instance.IsRevivalOffered;

    public void Go()
    {
        while (!IsOver)
            Cross(_game.CurrentRoom);
        IsWon = _hero is { IsDie: false, CurrentHp: > 0 };
    }

    public override string ToString() =>
        IsWon ? "won" : $"floor {_floor}, {_feller}{(_bossLeft < 1 ? $", {_bossLeft:P0} of the boss left" : "")}";

    void Cross(RoomController room)
    {
        Player hero = _game.ActivePlayer;
        Entered?.Invoke(hero);
        if (_hero != hero)
            hero.HealthSystem.OnDamaged += Remember;
        _hero = hero;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        _floor = save.CurrentFloorInStage + 1;
        if (save is { CurrentGameMode: GameModeType.Classic, Progress.classicRun: { } classic })
            _floor += StageManager.ClassicSegmentFloorCount * classic.currentSegmentIndex;
        var crossing = new Crossing(driver, room, hero, _visitor, chance, () => chance.Next(100) < looking);
        double entered = driver.Game.Clock.RealTime;
        var patience = new RoomPatience(driver.Game.Clock, room, LongestRoomSeconds);
        for (
            int step = 0;
            !IsOver && (_game.CurrentRoom == room || _game.CurrentRoomPhase == GameManager.RoomPhase.None);
            step++
        )
        {
            driver.Step();
            if (room.IsWaveBattleRoom)
                CallWaves();
            if (room.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault() is { } boss)
            {
                _bossLeft = Math.Round(boss.CurrentHp / Math.Max(1.0, boss.MaxHp), 2);
                if (!boss.IsDie)
                    BossSeconds = driver.Game.Clock.RealTime - entered;
            }
            patience.Help(() =>
                Console.Error.WriteLine(
                    $"helped in {room.roomData.PrefabName} on floor {_floor}, {Describe(hero, room)}"
                )
            );
            if (patience.IsOver)
                throw new TimeoutException(
                    $"{room.roomData.PrefabName} on floor {_floor}: no way out, {Describe(hero, room)}, "
                        + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                );
            crossing.Act(step);
        }
        crossing.Fighter.LetGo();
    }

    string Describe(Player hero, RoomController room) =>
        $"hero on {hero.ThisGrid} ({hero.CurrentState}, {hero.CurrentHp} of {hero.MaxHp}), "
        + $"paused={_game.InGamePlayPauseCheck()}, {_game.CurrentRoomPhase}, cleared={room.IsCleared}, left: "
        + RoomFights.FoesLeft(room);

    /// <summary>
    /// Starts each wave, as a hero does who steps on the plate, and goes on once the portal to the boss is open.
    /// </summary>
    void CallWaves()
    {
        if (_game.InGamePlayPauseCheck() || _game.onTransition)
            return;
        WaveModeManager waves = driver.Find<WaveModeManager>();
        if (waves.CurrentState == WaveModeManager.WaveState.Waiting)
            waves.waveStartEvent?.Invoke();
        else if (waves.CurrentState == WaveModeManager.WaveState.BossPortalReady)
            _game.MoveToNextFloor();
    }

    void Remember(DamageInfo hit)
    {
        _feller =
            hit.IsFromTrap ? "a trap"
            : hit.Attacker?.Get<Enemy>() is { } foe ? $"{foe.enemyType}"
            : "himself";
        Lost[_feller] = Lost.GetValueOrDefault(_feller) + hit.DamageToHealth / Math.Max(1.0, _hero?.MaxHp ?? 1);
    }
}
