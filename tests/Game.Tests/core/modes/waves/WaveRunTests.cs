/*
 * Plays the TrialOfBlasphemer mode through a driver that steps the game: from the waiting plate,
 * over two floors of waves, to the boss and the claim that pays star gems. FightWaves beats a
 * floor's waves, GoToBoss skips both floors, and FellBoss adds the kill. Waves and Room look up
 * the live manager and room, so the tests can wait on them while the run moves on. Some claim
 * tests skip the run and call WaveModeProgressService directly, with the server cut or slow, and
 * compare the gem balance with the one read beforehand.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>From the first step on the plate to the boss behind the waves.</summary>
public sealed class WaveRunTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of the class for every test case, so each case has its own game,
    /// which Dispose ends.
    /// </summary>
    readonly ModeGame _game = new();

    static WaveModeManager Waves => WaveModeManager.Instance;
    /// <summary>
    /// Looked up at each use, because the run changes rooms; a room kept in a local would still be
    /// the old one after MoveToNextFloor.
    /// </summary>
    static RoomController Room => ModeGame.Run.CurrentRoom;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Two_floors_of_waves_lead_to_a_boss()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        Assert.True(WaveModeManager.FullVisibilityActive);
        // Read after entering, so that the comparison at the end counts just what the two floors
        // brought in.
        int gold = ModeGame.Save.Runtime.inventory.gold;
        // Each pair holds the zero-based floor and the waves expected there as major-minor. Major
        // numbers run on over the floors: floor 0 ends with 2-2, and floor 1 begins with 3-1.
        foreach ((int floor, string waves) in new[] { (0, "1-1 2-1 2-2"), (1, "3-1 4-1 4-2") })
        {
            Assert.Equal(WaveModeManager.WaveState.Waiting, Waves.CurrentState);
            Assert.True(Waves.HasBlessingOffersFor(Room));
            Assert.False(Room.IsCleared);
            Assert.Equal(waves, FightWaves());
            Assert.True(Room.IsCleared);
            ModeGame.Run.MoveToNextFloor();
            // Both conditions matter: the next pass reads Room at once and needs the new floor,
            // fully entered. After the pass for floor 1 this waits for floor 2, which must be the
            // boss room.
            _game.Driver.StepUntil(() => !ModeGame.Run.onTransition && Room.roomData.floor == floor + 1, 15);
        }
        Assert.True(ModeGame.Save.Runtime.inventory.gold > gold);
        Assert.True(Room.IsWaveBossRoom);
    }

    [Fact]
    public void Straight_ahead_of_the_hero_lies_no_plate_and_by_an_altar_only_its_words_are_read()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        _game.Driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        Player hero = ModeGame.Run.ActivePlayer;
        GridRepository cells = GridRepository.Instance;
        // A different column means that walking straight up never brings him onto the plate by
        // accident.
        Assert.NotEqual(cells.CellAt(_game.Driver.Find<WaveModePlatform>().Object.Position).x, hero.ThisGrid.x);
        Group banner = PopupCanvasManager.Instance.eventModeDescriptionPopup.panelCanvasGroup;
        // The banner needs a moment to become fully opaque, and later as long to vanish, hence the
        // same half second before both checks of alpha.
        _game.Driver.Run(0.5f);
        Assert.Equal(1, banner.alpha);
        Grid altar = cells.CellAt(_game.Driver.Find<BlessingAltarController>().Object.Position);
        Grid below = cells.GetGridAt(altar.x, altar.y - 1);
        // Puts him one cell below the altar, near enough for its description to open without a
        // walk.
        ModeGame.Run.RelocatePlayer(hero, new((int)hero.playerType, below.vector3Pos, ""));
        _game.Driver.StepUntil(() => PopupCanvasManager.Instance.blessingInfoVisController.IsVisible, 5);
        _game.Driver.Run(0.5f);
        Assert.Equal(0, banner.alpha);
    }

    /// <summary>He presses on as soon as the settings have gone, and would be past the plate otherwise.</summary>
    [Fact]
    public void Whoever_pauses_in_the_midst_of_his_step_onto_the_plate_begins_the_wave()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        Player hero = ModeGame.Run.ActivePlayer;
        GridRepository cells = GridRepository.Instance;
        Grid plate = cells.CellAt(_game.Driver.Find<WaveModePlatform>().Object.Position);
        Grid below = cells.GetGridAt(plate.x, plate.y - 1);
        // He starts one cell below the plate, so a single press of W is the step onto it.
        ModeGame.Run.RelocatePlayer(hero, new((int)hero.playerType, below.vector3Pos, ""));
        _game.Driver.Run(0.5f);
        _game.Driver.Press(Key.W);
        // Stops at the moment his cell becomes the plate, so that Escape interrupts the step there
        // and not after he has come to rest.
        _game.Driver.StepUntil(() => hero.ThisGrid == plate, 1);
        _game.Driver.Press(Key.Escape);
        _game.Driver.Run(0.5f);
        _game.Driver.Press(Key.Escape);
        // The second Escape closes the settings, but play goes on a little later; W has to come at
        // the first step in which it does.
        _game.Driver.StepUntil(static () => !ModeGame.Run.InGamePlayPauseCheck(), 2);
        _game.Driver.Press(Key.W);
        _game.Driver.Run(1);
        // Both halves are needed: he has walked on to the cell above the plate, and the wave has
        // begun all the same. A missed plate would give the same cell with the state still
        // Waiting.
        Assert.Equal((plate.y + 1, WaveModeManager.WaveState.InWave), (hero.ThisGrid.y, Waves.CurrentState));
    }

    [Fact]
    public void Whoever_has_beaten_a_wave_from_the_plate_is_told_to_step_off_first()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        Player hero = ModeGame.Run.ActivePlayer;
        Vector3 plate = new(_game.Driver.Find<WaveModePlatform>().Object.Position, 0);
        // He must stand on the plate before the state turns to Waiting, as he does after beating a
        // wave there. The other order would be an ordinary step onto a waiting plate.
        ModeGame.Run.RelocatePlayer(hero, new((int)hero.playerType, plate, ""));
        Waves.SetState(WaveModeManager.WaveState.Waiting);
        Text told = PopupCanvasManager.Instance.eventModeDescriptionPopup.messageText;
        // The text asks him to step down from the plate and onto it again. Once S has taken him
        // off, it changes to the usual one, that pressing the plate starts the game.
        Assert.Equal("발판에서 내려왔다가 다시 밟으세요", told.Value);
        _game.Driver.Press(Key.S);
        _game.Driver.Run(0.5f);
        Assert.Equal("발판을 누르면 게임을 시작합니다", told.Value);
    }

    [Fact]
    public void The_boss_behind_the_waves_pays_and_opens_the_next_level()
    {
        int gems = ModeGame.Save.Server.starGem;
        _game.Enter(GameModeType.TrialOfBlasphemer);
        FellBoss();
        // Some foe may have dropped something for an event.
        Assert.StartsWith("x100", _game.Confirm(isVictory: true));
        // The balance is polled, since the payment need not have arrived when the victory is
        // confirmed.
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 100, 10);
        WaveModeChapterDefinition chapter = _game.Driver.Content.All<WaveModeChapterDefinition>().First();
        Assert.True(WaveModeProgressCache.HasClaimedReward(chapter.ChapterId, 1));
        Assert.Equal(2, WaveModeProgressCache.GetMaxUnlockedLevel(chapter));
        // The flag is static and was set on entering, so it must be taken back when the mode ends.
        Assert.False(WaveModeManager.FullVisibilityActive);
    }

    /// <summary>His result comes only some seconds later.</summary>
    [Theory]
    [InlineData(false, 100)]
    [InlineData(true, 0)]
    public void Whoever_closes_the_game_as_soon_as_that_boss_has_fallen_has_won_unless_he_gave_up(
        bool isGivenUp,
        int paid
    )
    {
        int gems = ModeGame.Save.Server.starGem;
        _game.Enter(GameModeType.TrialOfBlasphemer);
        FellBoss();
        if (isGivenUp)
        {
            // Giving up and confirming the defeat comes before the restart, so the same fallen
            // boss pays 0 in this case and 100 in the other.
            ModeGame.Run.GiveUpFromSettingsToKarmaShop();
            _game.Confirm(isVictory: false);
        }
        _game.Restart();
        // Time for a payment to arrive, and in the case of 0 also for a wrong one to show.
        _game.Driver.Run(3);
        Assert.Equal(gems + paid, ModeGame.Save.Server.starGem);
    }

    [Fact]
    public void Who_has_won_sees_that_the_answer_takes_long()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        GoToBoss();
        _game.LetTimePass(300);
        _game.Driver.Server.Troubled = ["gameWaveClaimClearReward"];
        _game.Driver.Server.DelaySeconds = 2;
        ModeGame.Run.GameClear();
        SceneObject wheel = PopupCanvasManager.Instance.loading.loadingPopup.Object;
        // The answer takes 2 seconds and the wheel must turn within 1, so it is seen while the
        // claim is still open.
        _game.Driver.StepUntil(() => wheel.IsActive, 1);
        _game.WaitForVictory();
        Assert.False(wheel.IsActive);
    }

    [Fact]
    public void An_answer_that_takes_too_long_pays_once_although_the_winner_has_gone_home()
    {
        int gems = ModeGame.Save.Server.starGem;
        _game.Enter(GameModeType.TrialOfBlasphemer);
        GoToBoss();
        _game.LetTimePass(300);
        _game.Driver.Server.Troubled = ["gameWaveClaimClearReward"];
        // Long enough for the victory to be confirmed before the answer comes, which is why the
        // balance is first expected unchanged.
        _game.Driver.Server.DelaySeconds = 14;
        ModeGame.Run.GameClear();
        Assert.Equal("", _game.Confirm(isVictory: true));
        Assert.Equal(gems, ModeGame.Save.Server.starGem);
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 100, 10);
        // A claim still kept as open would be sent again at the start and make it 200; the balance
        // must stay at 100 more.
        _game.Restart();
        Assert.Equal(gems + 100, ModeGame.Save.Server.starGem);
    }

    [Fact]
    public void A_floor_without_waves_is_told_also_on_the_way_from_another()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        // Changed after entering, so the first floor still had its waves and the lookup fails on
        // the way to the second.
        ModeGame.Save.Progress.selectedWaveModeChapterId = "gone";
        ModeGame.Run.MoveToNextFloor();
        _game.Driver.StepUntil(() => !ModeGame.Run.onTransition && Room.roomData.floor == 1, 15);
        // The message counts floors from one, so roomData.floor 1 is its floor 2. Single also
        // fails on any further warning.
        Assert.Equal("[WaveMode] floor 2 has no waves", Assert.Single(_game.Driver.Log.Warnings));
    }

    [Fact]
    public void A_claim_that_nobody_has_answered_is_told_again_for_its_own_account()
    {
        _game.BeDeveloper();
        _game.LetTimePass(300);
        int gems = ModeGame.Save.Server.starGem;
        var won = new WaveModeClaimRequest
        {
            claimId = "wave:a",
            chapterId = "wave_001",
            challengeLevel = 1,
            markCleared = true,
        };
        _game.Driver.Server.IsCut = true;
        Assert.Null(_game.Driver.Ask(_ => WaveModeProgressService.ClaimClearAsync(won)));
        // The unanswered claim is remembered, so its id may not be used again with another level.
        // The task is not awaited: the exception has to be thrown by the call itself, before a
        // task is returned.
        Assert.Throws<InvalidOperationException>(() =>
        {
            _ = WaveModeProgressService.ClaimClearAsync(
                new()
                {
                    claimId = "wave:a",
                    chapterId = "wave_001",
                    challengeLevel = 2,
                    markCleared = true,
                }
            );
        });
        _game.Driver.Server.IsCut = false;
        // Kept before the caches are cleared and somebody else signs in, so that the first account
        // can be restored without a new sign-in.
        AuthResult? own = AuthRuntimeContext.Instance.CurrentAuth;
        AccountScopedCacheCoordinator.ClearAll();
        _game.Driver.SignIn("somebody else");
        Assert.False(WaveModeProgressCache.HasClaimedReward("wave_001", 1));
        AccountScopedCacheCoordinator.ClearAll();
        AuthRuntimeContext.Instance.SetSession(own);
        // Loading the progress of the restored account is what sends its open claim again; the
        // reward is then known at once, and the gems follow.
        Assert.True(_game.Driver.Ask(_ => WaveModeProgressService.EnsureLoadedAsync("wave_001")));
        Assert.True(WaveModeProgressCache.HasClaimedReward("wave_001", 1));
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 100, 10);
    }

    [Fact]
    public void A_prize_that_the_server_did_not_hear_of_is_paid_at_the_next_start()
    {
        _game.BeDeveloper();
        _game.LetTimePass(300);
        int gems = ModeGame.Save.Server.starGem;
        _game.Driver.Server.IsCut = true;
        var won = new WaveModeClaimRequest
        {
            claimId = "wave:a",
            chapterId = "wave_001",
            challengeLevel = 1,
            markCleared = true,
        };
        _game.Driver.Ask(_ => WaveModeProgressService.ClaimClearAsync(won));
        // The claim failed on the cut line and nothing repeats it here by hand, so the payment
        // must come from what was kept over the restart.
        _game.Restart();
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 100, 10);
    }

    /// <summary>On a bad line the answer to an earlier claim may come last.</summary>
    [Fact]
    public void An_older_answer_takes_back_no_level_that_was_won_since()
    {
        _game.BeDeveloper();
        _game.LetTimePass(600);
        _game.Driver.Server.DelaySeconds = 2;
        Task older = Claim(level: 1);
        // Lets the first claim set out with its delay of 2 before the delay is lifted for the
        // second.
        _game.Driver.Run(0.5f);
        _game.Driver.Server.DelaySeconds = 0;
        _game.Driver.Ask(_ => Claim(level: 2));
        // Makes sure that the answers really come in reverse order; otherwise the last check would
        // prove nothing.
        Assert.False(older.IsCompleted);
        _game.Driver.StepUntil(() => older.IsCompleted, 5);
        Assert.True(WaveModeProgressCache.HasClaimedReward("wave_001", 2));

        static Task Claim(int level) =>
            WaveModeProgressService.ClaimClearAsync(
                new()
                {
                    claimId = $"wave:{level}",
                    chapterId = "wave_001",
                    challengeLevel = level,
                    markCleared = true,
                }
            );
    }

    void FellBoss()
    {
        GoToBoss();
        _game.LetTimePass(300);
        _game.Driver.StepUntil(
            () =>
            {
                // Asked again at every step, since foes may appear after the first kill and the
                // room counts as cleared later.
                if (Room.HasLivingEnemies)
                    Room.KillAllEnemies();
                return Room.IsCleared;
            },
            30
        );
    }

    /// <summary>Leaves both floors of waves without a fight.</summary>
    void GoToBoss()
    {
        while (!Room.IsWaveBossRoom)
        {
            ModeGame.Run.MoveToNextFloor();
            // Without this wait the loop would judge the old room and ask for another floor in the
            // midst of the change.
            _game.Driver.StepUntil(() => !ModeGame.Run.onTransition, 15);
        }
    }

    /// <summary>Beats all waves of the floor, and returns their numbers.</summary>
    string FightWaves()
    {
        List<string> seen = [];
        // Subscribed before the first wave starts, or its number would be missing from the result.
        Waves.MinorWaveStarted += Note;
        while (Waves.CurrentState != WaveModeManager.WaveState.BossPortalReady)
        {
            Waves.waveStartEvent?.Invoke();
            // If the start did not take effect at once, the wait below would end immediately, as
            // it waits for any state but InWave.
            Assert.Equal(WaveModeManager.WaveState.InWave, Waves.CurrentState);
            _game.Driver.StepUntil(
                () =>
                {
                    // Refilled at every step, so that the hero outlives waves in which he does
                    // nothing.
                    ModeGame.Run.ActivePlayer.HealthSystem.RestoreFullHealth();
                    if (Room.HasLivingEnemies)
                        Room.KillAllEnemies(); // Some leave smaller ones behind.
                    return Waves.CurrentState != WaveModeManager.WaveState.InWave;
                },
                120
            );
        }
        Waves.MinorWaveStarted -= Note;
        return string.Join(' ', seen);

        void Note(int major, int minor) => seen.Add($"{major}-{minor}");
    }
}
