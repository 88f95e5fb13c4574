using Engine;
using OutGame.Auth;

/// <summary>
/// The power fails at random moments of runs, also while one is being continued. After each restart the game must offer
/// to continue the run, if that is allowed, and restore it as the last save on the disk has it: room, foes, offers,
/// board, purse and wounds. No run may be continued twice. Some players practise instead, which must leave the disk as
/// it was.
/// </summary>
sealed class ContinueKills(int kills, int seed)
{
    const float LongestPlaySeconds = 40,
        LongestWaitSeconds = 120;

    readonly Random _chance = new(seed);
    readonly Tally _done = new();
    readonly Findings _wrong = new();
    readonly Dictionary<string, string> _rooms = [];
    readonly HashSet<string> _goneOn = [];
    readonly Spread _entrySteps = new();
    Device _device;
    string? _beforePractice;
    int _kill;
    GameManager _game;
    SaveLoadDataManager _save;
    GameDriver _driver;

    [Trial("--continues", "cuts the power in runs, and checks that each can be continued once, as the disk has it")]
    public static int Run(int kills = 3, int seed = 1) => new ContinueKills(kills, seed).Try();

    int Try()
    {
        var wall = new WallClock();
        var errors = new Findings();
        using var server = new OwnServer(wall);
        _device = new Device(_chance, wall, server) { Hears = errors.Hear };
        for (int kill = 0; kill < kills; kill++)
        {
            wall.Begin += TimeSpan.FromHours(5);
            ActiveRunData onDisk = ReadRun(_device.Files, out string text);
            if (_beforePractice is not null && _beforePractice != text)
                _wrong.Add($"kill {kill}: before the practice the disk had\n{_beforePractice}\nand now\n{text}");
            _beforePractice = null;
            try
            {
                _device.Live("1.Game", seed + kill, driver =>
                {
                    Play(driver, kill, onDisk);
                    // A game that is killed writes nothing more.
                    _device.CutAt(Math.Min(_device.Files.CallsLeft, 1));
                });
            }
            catch (TimeoutException problem)
            {
                _wrong.Add(problem.Message);
            }
        }
        Trials.Tell(
            new
            {
                kills,
                seed,
                done = _done,
                practiceEntryMilliseconds = _entrySteps.Most,
                rooms = _rooms.Count,
                exceptions = errors.Count,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count + errors.Count == 0 ? 0 : 1;
    }

    void Play(GameDriver driver, int kill, ActiveRunData onDisk)
    {
        _driver = driver;
        _kill = kill;
        _game = driver.Find<GameManager>();
        _save = driver.Find<SaveLoadDataManager>();
        GuestEntry.SignInAsync().Watch("signing in");
        Until(static () => Whereabouts.IsHome);
        _driver.Run(0.5f);
        bool isAsked = Popups.Get<ContinuePopup>().IsOpen,
            mayGoOn =
                onDisk is
                { runInProgress: true, continueUsed: false, runId.Length: > 0, progress.gameMode: GameModeType.Normal };
        _wrong.Expect(
            isAsked == mayGoOn,
            $"kill {_kill}: the run {(mayGoOn ? "may" : "may not")} go on, and the game "
                + $"{(isAsked ? "asks" : "doesn't ask")}"
        );
        if (isAsked)
            Answer(onDisk);
        if (_device.HasPower && _game.CurrentState == GameManager.GameState.Camp)
        {
            Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            Until(() => fed.IsCompleted && !_game.InGamePlayPauseCheck());
            if (_chance.Next(5) == 0)
            {
                Practise();
                return;
            }
            _game.OnStageClear();
            Until(static () => Whereabouts.IsInRun);
            _done.Add("runs");
        }
        if (_device.HasPower)
            Fight(_chance.NextDouble() * LongestPlaySeconds);
    }

    /// <summary>Continues the run, or now and then gives it up.</summary>
    void Answer(ActiveRunData onDisk)
    {
        _done.Add("asked");
        if (_chance.Next(8) > 0)
        {
            Resume(onDisk);
            return;
        }
        _done.Add("givenUp");
        _driver.GiveUpOldRun();
        Until(() => !_game.InGamePlayPauseCheck());
        _wrong.Expect(
            !_save.ActiveRun.runInProgress && _save.CanSave,
            $"kill {_kill}: the run was given up, and is still there"
        );
    }

    void Resume(ActiveRunData onDisk)
    {
        // Now and then the power fails while the run is being restored.
        if (_chance.Next(6) == 0)
            _device.CutAt(_chance.Next(1, 12));
        _driver.Click(Popups.Get<ContinuePopup>().confirmButton);
        Until(() =>
            !_device.HasPower
            || Whereabouts.IsInRun
            || _game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
                && PopupCanvasManager.Instance.IsRevivalOffered
        );
        if (!_device.HasPower)
        {
            _done.Add("cutWhileResuming");
            return;
        }
        _done.Add("resumed");
        _wrong.Expect(_goneOn.Add(onDisk.runId), $"kill {_kill}: {onDisk.runId} goes on for the second time");
        if (new ContinuedRun(onDisk, _game, _save).Difference() is { } difference)
            _wrong.Add($"kill {_kill}: {difference}");
    }

    void Practise()
    {
        _save.CommitRuntimeIntoSave();
        _save.PersistHubPreparationNow();
        _driver.FinishSaving();
        ReadRun(_device.Files, out _beforePractice);
        _done.Add("practices");
        PlayerType[] heroes = [.. _driver.Content.All<PlayerData>().Select(hero => hero.playerType)];
        _game.RequestEnterCharacterPractice(
            heroes[_chance.Next(heroes.Length)],
            CharacterPracticeReturnTarget.CharacterInfo,
            null,
            -1
        );
        double before = WorkTime.Milliseconds;
        Until(() =>
        {
            _entrySteps.Add(WorkTime.Milliseconds - before);
            before = WorkTime.Milliseconds;
            return _game is { IsCharacterPracticeActive: true, onTransition: false };
        });
        Fight(_chance.NextDouble() * LongestPlaySeconds);
        if (_chance.Next(2) == 0)
            return;
        _game.RequestExitCharacterPractice();
        Until(() => _game is { IsCharacterPracticeActive: false, onTransition: false });
    }

    void Fight(double seconds)
    {
        var bot = new Bot(_driver, _chance);
        bool isStrong = _chance.Next(3) > 0;
        RoomController? known = null;
        double end = _driver.Game.Clock.RealTime + seconds;
        while (_driver.Game.Clock.RealTime < end && _game.CurrentState == GameManager.GameState.InRun)
        {
            if (!_game.IsCharacterPracticeActive && Whereabouts.IsInRun && _game.CurrentRoom != known)
            {
                known = _game.CurrentRoom;
                Look(known);
            }
            if (isStrong)
                Bot.Strengthen(_game.ActivePlayer);
            if (UIManager.Instance.CurrentOpenPopup is { } popup and not (KarmaSelectUI or ResurrectPopupUI))
                popup.Close();
            if (bot.IsAsked || !_game.InGamePlayPauseCheck())
            {
                if (_game.CurrentRoom is { } here)
                    bot.Goal = WaysOn.Exit(here);
                bot.Step();
            }
            _device.Step();
        }
    }

    /// <summary>Notes the foes of the room. When the hero comes back after a restart, they must be the same.</summary>
    void Look(RoomController room)
    {
        if (_chance.Next(2) == 0)
            WonBlessing.Lay(_driver, _chance);
        // A cleared floor has no foes any more.
        if (room.IsCleared)
            return;
        string name = $"{_save.ActiveRun.runId} {room.roomData.floor}",
            foes = Foes(room);
        if (!_rooms.TryAdd(name, foes) && _rooms[name] != foes)
            _wrong.Add($"kill {_kill}: {name} had {_rooms[name]} and has {foes}");
    }

    void Until(Func<bool> happened) =>
        _driver.StepUntil(happened, LongestWaitSeconds, () => _device.Step(), $"What comes after kill {_kill}");

    static ActiveRunData ReadRun(ForgetfulFiles files, out string text)
    {
        using GameDriver reader = GameDriver.Start("ground", files: files);
        SaveLoadDataManager save = reader.Find<SaveLoadDataManager>();
        save.LoadGame();
        text = Game.Own<SaveText>().Write(save.CurrentGameData);
        text = text[
            text.IndexOf("\"activeRun\"", StringComparison.Ordinal)..text.IndexOf("\"local\"", StringComparison.Ordinal)
        ];
        return save.ActiveRun;
    }

    /// <summary>The room and its foes, as they are at the beginning of the fight.</summary>
    static string Foes(RoomController room) =>
        $"{room.roomData.PrefabName} "
        + string.Join(
            " ",
            room.SpawnedEnemies.Where(enemy => !enemy.isSummonedEnemy)
                .Select(enemy => $"{enemy.enemyType}{enemy.SpawnGrid}{enemy.LootObjectKey}")
                .Order()
        );
}
