/*
 * Plays one device through many lives and checks after each power cut what became of the run.
 * BetweenLives reads the run from the disk into _onDisk, and Begin starts the game up to the home
 * screen; Compare and Play need both. Play continues the old run or gives it up, may begin a new
 * run or a practice in the camp, fights for a while and cuts the power. What must outlast a
 * restart, such as the foes of each room and the runs already continued, is kept in this object,
 * and whatever doesn't fit goes to Wrong.
 */
using Engine;
using OutGame.Auth;

/// <summary>
/// The power fails at random moments of runs, also while one is being continued. After each restart the game must offer
/// to continue the run, if that is allowed, and restore it as the last save on the disk has it: room, foes, offers,
/// board, purse and wounds. No run may be continued twice. Some players practise instead, which must leave the disk as
/// it was.
/// </summary>
sealed class ContinueKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const float LongestPlaySeconds = 40,
        LongestWaitSeconds = 120;

    readonly Tally _done = new();

    /// <summary>
    /// The foes of each room at the beginning of its fight, by their keys, which also name kind and cell.
    /// </summary>
    readonly Dictionary<string, string[]> _rooms = [];
    /// <summary>
    /// The ids of the runs that were continued in any life so far. Adding one a second time fails,
    /// which is how Resume notices a repeated continue.
    /// </summary>
    readonly HashSet<string> _goneOn = [];
    readonly Spread _entrySteps = new();
    /// <summary>
    /// The text of the run on the disk just before a practice, or null if the last life had none
    /// and there is nothing to compare.
    /// </summary>
    string? _beforePractice;
    ActiveRunData _onDisk;
    GameManager _game;
    SaveLoadDataManager _save;
    GameDriver _driver;

    [Trial("--continues", "cuts the power in runs, and checks that each can be continued once, as the disk has it")]
    public static int Run(int kills = 3, int seed = 1) => new ContinueKills(kills, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures =>
        new
        {
            done = _done,
            practiceEntryMilliseconds = _entrySteps.Most,
            rooms = _rooms.Count,
        };

    protected override bool IsCompared => true;

    protected override void Hear(string error, bool hasPower) => Wrong.Hear(error, hasPower);

    protected override void BetweenLives()
    {
        Wall.Begin += TimeSpan.FromHours(5);
        // Read before the next game starts, so that it shows what the power cut left and not what
        // the new game makes of it.
        _onDisk = ReadRun(Device.Files, out string text);
        if (_beforePractice is not null && _beforePractice != text)
            Wrong.Add($"life {Life}: before the practice the disk had\n{_beforePractice}\nand now\n{text}");
        _beforePractice = null;
    }

    protected override void Begin(GameDriver driver)
    {
        _driver = driver;
        _game = driver.Find<GameManager>();
        _save = driver.Find<SaveLoadDataManager>();
        BackgroundSignIn.SignInAsync().Watch("signing in");
        Until(static () => Whereabouts.IsHome);
        // Compare doesn't wait for the popup, so this half second is the time it gets to open.
        _driver.Run(0.5f);
    }

    protected override void Compare(GameDriver driver)
    {
        // Both directions count: a missing question is as wrong as a needless one. A run in
        // progress whose continueUsed is already true, for example, must not be offered. A missing
        // run or an empty id fails the pattern too.
        bool isAsked = Popups.Get<ContinuePopup>().IsOpen,
            mayGoOn =
                _onDisk is
                { runInProgress: true, continueUsed: false, runId.Length: > 0, progress.gameMode: GameModeType.Normal };
        Wrong.Expect(
            isAsked == mayGoOn,
            $"life {Life}: the run {(mayGoOn ? "may" : "may not")} go on, and the game "
                + $"{(isAsked ? "asks" : "doesn't ask")}"
        );
    }

    protected override void Play(GameDriver driver)
    {
        if (Popups.Get<ContinuePopup>().IsOpen)
            Answer();
        bool practises = false;
        // Reached without a run to continue, or after one was given up. A resumed run is not in
        // the camp and goes straight to the fight below.
        if (Device.HasPower && _game.CurrentState == GameManager.GameState.Camp)
        {
            Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            Until(() => fed.IsCompleted && !_game.InGamePlayPauseCheck());
            practises = Chance.Next(5) == 0;
            if (practises)
                Practise();
            else
            {
                // Called in the camp, this leads into a new run, whatever its name says; the wait
                // below ends once the hero is in it.
                _game.OnStageClear();
                Until(static () => Whereabouts.IsInRun);
                _done.Add("runs");
            }
        }
        if (Device.HasPower && !practises)
            Fight(Chance.NextDouble() * LongestPlaySeconds);
        Device.Cut();
    }

    /// <summary>Continues the run, or now and then gives it up.</summary>
    void Answer()
    {
        _done.Add("asked");
        if (Chance.Next(8) > 0)
        {
            Resume();
            return;
        }
        _done.Add("givenUp");
        _driver.GiveUpOldRun();
        Until(() => !_game.InGamePlayPauseCheck());
        Wrong.Expect(
            !_save.ActiveRun.runInProgress && _save.CanSave,
            $"life {Life}: the run was given up, and is still there"
        );
    }

    void Resume()
    {
        // Now and then the power fails while the run is being restored.
        if (Chance.Next(6) == 0)
            Device.CutAt(Chance.Next(1, 12));
        _driver.Click(Popups.Get<ContinuePopup>().confirmButton);
        // Three things end the wait: the power is gone, the hero is in the run, or the run stands
        // at the offer of a revival. Without the last one, a run saved at that offer could wait
        // here until the time is up.
        Until(() =>
            !Device.HasPower
            || Whereabouts.IsInRun
            || _game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
                && PopupCanvasManager.Instance.IsRevivalOffered
        );
        if (!Device.HasPower)
        {
            // A continue that was cut short isn't noted in _goneOn. Whether the run may be offered
            // again is then decided by continueUsed on the disk, which Compare checks in the next
            // life.
            _done.Add("cutWhileResuming");
            return;
        }
        _done.Add("resumed");
        Wrong.Expect(_goneOn.Add(_onDisk.runId), $"life {Life}: {_onDisk.runId} goes on for the second time");
        if (new ContinuedRun(_onDisk, _game, _save).Difference() is { } difference)
            Wrong.Add($"life {Life}: {difference}");
    }

    void Practise()
    {
        // All that is still unsaved must reach the disk before the text is read. Otherwise a late
        // save of older changes would look like a trace of the practice.
        _save.CommitRuntimeIntoSave();
        _save.PersistHubPreparationNow();
        _driver.FinishSaving();
        ReadRun(Device.Files, out _beforePractice);
        _done.Add("practices");
        PlayerType[] heroes = [.. _driver.Content.All<PlayerData>().Select(hero => hero.playerType)];
        _game.RequestEnterCharacterPractice(
            heroes[Chance.Next(heroes.Length)],
            CharacterPracticeReturnTarget.CharacterInfo,
            null,
            -1
        );
        double before = WorkTime.Milliseconds;
        // The condition also measures: each time it is asked, it adds the work time since the last
        // time, so that Figures can report the slowest step of the entry.
        Until(() =>
        {
            _entrySteps.Add(WorkTime.Milliseconds - before);
            before = WorkTime.Milliseconds;
            return _game is { IsCharacterPracticeActive: true, onTransition: false };
        });
        Fight(Chance.NextDouble() * LongestPlaySeconds);
        // In half of the cases the hero stays in the practice, so that Play cuts the power in the
        // middle of it.
        if (Chance.Next(2) == 0)
            return;
        _game.RequestExitCharacterPractice();
        Until(() => _game is { IsCharacterPracticeActive: false, onTransition: false });
    }

    void Fight(double seconds)
    {
        var bot = new Bot(_driver, Chance);
        bool isStrong = Chance.Next(3) > 0;
        RoomController? known = null;
        double end = _driver.Game.Clock.RealTime + seconds;
        while (_driver.Game.Clock.RealTime < end && _game.CurrentState == GameManager.GameState.InRun)
        {
            // Each newly entered room is looked at once. As known begins as null, this includes
            // the room in which a continued run starts.
            if (!_game.IsCharacterPracticeActive && Whereabouts.IsInRun && _game.CurrentRoom != known)
            {
                known = _game.CurrentRoom;
                Look(known);
            }
            if (isStrong)
                Bot.Strengthen(_game.ActivePlayer);
            if (UIManager.Instance.CurrentOpenPopup is { } popup and not (KarmaSelectUI or ResurrectPopupUI))
                popup.Close();
            // A question is answered even while the game is paused; otherwise the bot waits for
            // the pause to end. The device steps in either case.
            if (bot.IsAsked || !_game.InGamePlayPauseCheck())
            {
                if (_game.CurrentRoom is { } here)
                    bot.Goal = WaysOn.Exit(here);
                bot.Step();
            }
            Device.Step();
        }
    }

    /// <summary>Notes the foes of the room. When the hero comes back after a restart, they must be the same.</summary>
    void Look(RoomController room)
    {
        if (Chance.Next(2) == 0)
            WonBlessing.Lay(_driver, Chance);
        // A cleared floor has no foes any more.
        if (room.IsCleared)
            return;
        // The id of the run is part of the name, because the same floor of another run has its own
        // foes.
        string name = $"{_save.ActiveRun.runId} {room.roomData.floor}";
        string[] foes =
        [
            .. room.SpawnedEnemies.Select(static foe => foe.LootObjectKey).Where(static key => key.Length > 0).Order(),
        ];
        if (_rooms.TryAdd(name, foes))
            return;
        // Only the foes that the records don't list as fallen are expected. If a, b and c were
        // noted and b has fallen, the room must now have "a, c". Both lists are sorted, so their
        // texts can be compared.
        string left = string.Join(", ", _rooms[name].Where(key => !room.Records.HasFallen(key))),
            now = string.Join(", ", foes);
        if (now != left)
            Wrong.Add($"life {Life}: {name} was left with {left} and has {now}");
    }

    /// <summary>
    /// A condition that is awaited while a cut is set must ask for Device.HasPower as well, as the
    /// one in Resume does, or it may wait for something that a game without power never reaches.
    /// </summary>
    void Until(Func<bool> happened) =>
        _driver.StepUntil(happened, LongestWaitSeconds, () => Device.Step(), $"What comes in life {Life}");

    /// <summary>
    /// Loads the save with a separate game on the same files, and gives the run both as data and as
    /// text.
    /// </summary>
    static ActiveRunData ReadRun(ForgetfulFiles files, out string text)
    {
        using GameDriver reader = GameDriver.Start("ground", files: files);
        SaveLoadDataManager save = reader.Find<SaveLoadDataManager>();
        save.LoadGame();
        text = Game.Own<SaveText>().Write(save.CurrentGameData);
        // Cuts out the part from "activeRun" up to "local", so that changes elsewhere in the save
        // don't count. This needs both keys in that order; if one is missing, the range throws.
        text = text[
            text.IndexOf("\"activeRun\"", StringComparison.Ordinal)..text.IndexOf("\"local\"", StringComparison.Ordinal)
        ];
        return save.ActiveRun;
    }
}
