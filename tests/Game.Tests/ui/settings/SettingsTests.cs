using System.Numerics;
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class SettingsTests
{
    [Fact]
    public void Escape_holds_the_game_and_goes_on()
    {
        using var driver = GameDriver.Start("playground");
        Press();
        SettingsPopupUI settings = driver.Find<SettingsPopupUI>();
        Assert.Equal((true, 0), (settings.IsOpen, driver.Game.Clock.Scale));
        Press();
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        // One press closes one thing.
        driver.Click(driver.Find<PlaygroundScreen>().popups);
        driver.Run(1);
        Press();
        Assert.False(settings.IsOpen);

        // Nobody would see them behind a cover.
        driver.Find<TransitionCanvasManager>().Cover(TransitionType.Fade);
        driver.Run(1);
        Press();
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        void Press()
        {
            driver.Press(Key.Escape);
            driver.Run(0.5f);
        }
    }

    /// <summary>Beside the fight they have only pictures.</summary>
    [Fact]
    public void Who_holds_the_game_reads_what_the_numbers_of_his_hero_are_called()
    {
        using var driver = GameDriver.Start("playground", language: "en");
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(0.5f);
        var lines = new List<Text>();
        settings.numbers.Object.GetAllInChildren(lines);
        Assert.Equal(
            [
                "Attack",
                "20",
                "Block chance",
                "10%",
                "Critical chance",
                "5%",
                "Critical damage",
                "150%",
                "Speed",
                "100%",
            ],
            lines.Select(static line => line.Value)
        );
    }

    [Fact]
    public void What_a_mode_tells_waits_behind_the_pause()
    {
        using var driver = GameDriver.Start("playground");
        PopupCanvasManager popups = driver.Find<PopupCanvasManager>();
        popups.SetEventModeDescription("Beat it!");
        popups.ShowTutorialMilestone(TutorialMilestoneType.GoToAlter);
        driver.Run(0.1f);
        // So does the damage of a raid.
        Assert.Same(popups.banners.toldGroup, popups.raidRecord.Object.GetInParents<Group>());
        Assert.Equal((1, true), (popups.banners.toldGroup.alpha, popups.tutorialMilestoneUI.IsActive));
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(0.5f);
        Assert.Equal((0, false), (popups.banners.toldGroup.alpha, popups.tutorialMilestoneUI.IsActive));
        settings.Close();
        driver.Run(0.5f);
        Assert.Equal(1, popups.banners.toldGroup.alpha);
    }

    [Fact]
    public void All_is_felt_at_once_and_still_so_in_the_next_game()
    {
        var files = new ForgetfulFiles();
        using (GameDriver driver = Load(files))
        {
            SettingsPopupUI settings = Open<SettingsPopupUI>(driver);
            Slide(driver, settings.music, 0.3f);
            Slide(driver, settings.sounds, 0);
            driver.Click(settings.frameRate.All[2]);
            driver.Click(settings.vibrationToggle.button);
            Assert.Equal(
                ("3", "0", 120),
                (
                    settings.music.valueText.Value,
                    settings.sounds.valueText.Value,
                    driver.Game.Application.PicturesPerSecond
                )
            );

            driver.Click(settings.controlButton);
            driver.Run(0.5f);
            SettingsControlPopup controls = driver.Find<SettingsControlPopup>();
            Slide(driver, controls.inputBuffer, 0.25f);
            Slide(driver, controls.padWidth, 0);
            driver.Click(controls.swipe.button);
            for (int i = 0; i < 2; i++)
                driver.Click(controls.positionLeftButton);
            driver.Click(controls.closeButton);
            driver.Run(0.5f);

            driver.Click(settings.languageButton);
            driver.Run(0.5f);
            List<SlotUI> languages = [];
            driver.Find<SettingsLanguagePopup>().Object.GetAllInChildren(languages);
            driver.Click(languages.Single(static slot => slot.language == LanguageType.English));
            Assert.Equal("en-US", Game.Of<Texts>().Language);
            Task<bool> kept = SaveLoadDataManager.Instance.SaveToDisk();
            driver.StepUntil(() => kept.IsCompleted, 5);
        }
        using GameDriver next = Load(files);
        SettingsPopupUI again = Open<SettingsPopupUI>(next);
        Assert.Equal(
            ("3", "0", 2, false),
            (
                again.music.valueText.Value,
                again.sounds.valueText.Value,
                again.frameRate.All.ToList().FindIndex(static tab => tab.isSet),
                SaveLoadDataManager.Instance.Local.isVibrationOn
            )
        );
        Assert.Equal(
            (0.3f, true, 120),
            (
                SoundManager.Instance.GetBGMVolume(),
                SoundManager.Instance.GetSFXMute(),
                next.Game.Application.PicturesPerSecond
            )
        );
        again.Close();
        next.Run(0.5f);
        SettingsControlPopup pad = Open<SettingsControlPopup>(next);
        Assert.Equal(
            ("25%", "50%", "100%", "30%"),
            (
                pad.inputBuffer.valueText.Value,
                pad.padWidth.valueText.Value,
                pad.padHeight.valueText.Value,
                pad.padOpacity.valueText.Value
            )
        );
        Assert.Equal(
            (true, -20, "en-US"),
            (
                SwipeInputSettings.Enabled,
                ControllerAppearanceSettings.HorizontalOffset,
                Game.Of<KeyValueStore>().GetText("pref_locale_code")
            )
        );
        next.Click(pad.resetButton);
        Assert.Equal(
            ("100%", "100%", false, 0),
            (
                pad.inputBuffer.valueText.Value,
                pad.padWidth.valueText.Value,
                SwipeInputSettings.Enabled,
                ControllerAppearanceSettings.HorizontalOffset
            )
        );
    }

    [Fact]
    public void The_one_volume_of_before_counts_once_in_both()
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        store.SetFloat(SoundManager.MasterVolumeParam, 0.35f);
        store.Flush();
        for (int start = 0; start < 2; start++)
        {
            using GameDriver driver = Load(files);
            SettingsPopupUI settings = Open<SettingsPopupUI>(driver);
            Assert.Equal(
                ("4", "4", 0.35f, 1),
                (
                    settings.music.valueText.Value,
                    settings.sounds.valueText.Value,
                    SoundManager.Instance.GetBGMVolume(),
                    SoundManager.Instance.GetMasterVolume()
                )
            );
            Task<bool> kept = SaveLoadDataManager.Instance.SaveToDisk();
            driver.StepUntil(() => kept.IsCompleted, 5);
        }
    }

    /// <summary>The save of an account knows nothing of what was chosen on this device.</summary>
    [Fact]
    public void What_an_account_brings_is_one_volume_for_all_and_its_music_comes_slowly()
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        foreach (string volume in (string[])[SoundManager.SFXVolumeParam, SoundManager.UIVolumeParam])
            store.SetFloat(volume, 0.2f);
        store.SetInt(SoundManager.BGMVolumeMuteKey, 1);
        store.Flush();
        using var driver = GameDriver.Start("ground", files: files);
        SoundMixer mixer = Game.Of<SoundMixer>();
        Assert.Equal((0, 0.2f, 0.2f), Heard());
        SaveLoadDataManager.Instance.InitializeFromLocal();
        driver.Run(1);
        Assert.Equal((1, 1), (Heard().Effects, Heard().Buttons));
        Assert.InRange(Heard().Music, 0.3f, 0.7f);
        driver.Run(1.1f);
        Assert.Equal((1, 1, 1), Heard());
        Assert.Equal(
            ("10", "10"),
            (Open<SettingsPopupUI>(driver).music.valueText.Value, driver.Find<SettingsPopupUI>().sounds.valueText.Value)
        );

        (float Music, float Effects, float Buttons) Heard() =>
            (
                mixer.GetVolume(SoundGroup.Music),
                mixer.GetVolume(SoundGroup.Effects),
                mixer.GetVolume(SoundGroup.Interface)
            );
    }

    [Fact]
    public void The_pad_can_not_be_lost_beside_the_window()
    {
        using var driver = GameDriver.Start("ground");
        ControllerAppearanceSettings.HorizontalOffset = -5000;
        SettingsControlPopup controls = Open<SettingsControlPopup>(driver);
        Box keys = controls.Object.GetInChildren<ControllerAppearance>().layout;
        Assert.Equal(
            (0, -5000),
            (MathF.Round(keys.AreaOnCanvas.Least.X), ControllerAppearanceSettings.HorizontalOffset)
        );
        ControllerAppearanceSettings.HorizontalOffset = 5000;
        driver.Run(0.1f);
        Assert.Equal(CanvasFit.Width, keys.AreaOnCanvas.Most.X, 1f);
        // Held, the arrow moves it on, as far as the edge. From there one press leads back.
        Vector2 left = driver.PlaceOf(controls.positionLeftButton);
        driver.Touch(1, left);
        driver.Run(1);
        Assert.InRange(ControllerAppearanceSettings.HorizontalOffset, -250, -100);
        driver.Run(4);
        driver.Lift(1, left);
        driver.Run(0.1f);
        Assert.Equal(0, keys.AreaOnCanvas.Least.X, 1f);
        float edge = ControllerAppearanceSettings.HorizontalOffset;
        driver.Click(controls.positionRightButton);
        Assert.Equal(
            edge + ControllerAppearanceSettings.PositionStep,
            ControllerAppearanceSettings.HorizontalOffset,
            0.01f
        );
    }

    /// <summary>Somebody new looks at them before the server has given him one.</summary>
    [Fact]
    public void Settings_that_are_open_follow_the_account()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        AuthResult? known = AuthRuntimeContext.Instance.CurrentAuth;
        string uid = AuthRuntimeContext.Uid;
        AuthRuntimeContext.Instance.ClearSession();
        PlayerCard card = Open<SettingsPopupUI>(driver).account;
        Assert.False(card.accountButton.IsActive);
        AuthRuntimeContext.Instance.SetSession(known);
        driver.Run(0.1f);
        Assert.Equal(
            (true, false, $"Player ID: {uid[..8]}...{uid[^4..]}"),
            (card.accountButton.IsActive, card.signOutButton.IsActive, card.uidText.Value)
        );
        driver.Click(card.uidCopyButton);
        SystemMessageUI copied = driver.Find<PopupCanvasManager>().messages.systemMessageUIType2;
        Assert.Equal(($"Player ID: {uid}", true), (Game.Of<IDesktop>().Clipboard, copied.IsShowing));
        // It would lie over the next page's title.
        Open<SettingsLanguagePopup>(driver);
        Assert.False(copied.IsShowing);
    }

    [Fact]
    public void Whoever_has_no_id_yet_copies_none()
    {
        using var driver = GameDriver.Start("ground");
        PlayerCard card = Open<SettingsPopupUI>(driver).account;
        Assert.Equal(Game.Of<Texts>().Get("settings.no_id"), card.uidText.Value);
        driver.Click(card.uidCopyButton);
        Assert.Equal("", Game.Of<IDesktop>().Clipboard);
    }

    [Fact]
    public void Notices_can_be_wanted_only_where_there_are_any()
    {
        using var driver = GameDriver.Start("ground");
        foreach (bool canTell in (bool[])[true, false])
        {
            ((TestDesktop)Game.Of<IDesktop>()).CanTell = canTell;
            SettingsPopupUI settings = Open<SettingsPopupUI>(driver);
            Assert.Equal(canTell, settings.noticeToggle.Object.IsActive);
            settings.Close();
            driver.Run(0.5f);
        }
    }

    [Fact]
    public void A_tap_copies_the_id_and_a_long_press_opens_the_developers_panel()
    {
        using var driver = GameDriver.Start("ground", isDeveloper: true);
        driver.SignIn("seven");
        SettingsPopupUI settings = Open<SettingsPopupUI>(driver);
        PlayerCard card = settings.account;
        Vector2 copy = driver.PlaceOf(card.uidCopyButton);
        driver.Touch(1, copy);
        driver.Run(1.1f);
        driver.Lift(1, copy);
        driver.Run(1);
        Assert.Equal(("", true), (Game.Of<IDesktop>().Clipboard, CheatManager.IsAnyPanelOpen));
        CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
        driver.Run(0.5f);
        Open<SettingsPopupUI>(driver);
        driver.Click(card.uidCopyButton);
        Assert.Equal("플레이어 ID: seven", Game.Of<IDesktop>().Clipboard);
    }

    /// <summary>This one is refused, since only the game knows him.</summary>
    [Fact]
    public void An_account_goes_after_two_questions_and_the_button_lives_on()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        PlayerCard card = Open<SettingsPopupUI>(driver).account;
        Vector2 link = driver.PlaceOf(card.accountButton);
        Play(null);
        Assert.Equal("Account: linked", card.linkedAccountIdText.Value);
        Play(null, "Annika");
        Assert.Equal("Account: An**ka", card.linkedAccountIdText.Value);
        Play("warrior@castle.org");
        Assert.Equal(
            ("Account: wa***or@castle.org", false, true),
            (card.linkedAccountIdText.Value, card.accountButton.IsActive, card.existingAccountLoginButton.IsActive)
        );
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        // Somebody may press twice where he has linked his login.
        driver.Tap(link);
        driver.Run(0.6f);
        Assert.False(question.IsOpen);
        Popups.Get<RestoreAccountPopupController>().Close();
        driver.Run(0.6f);
        foreach (int yes in (int[])[0, 1, 2])
        {
            driver.Click(card.factoryResetButton);
            driver.Run(0.6f);
            // Beside it.
            driver.Tap(new(540, 200));
            driver.Run(0.6f);
            Assert.Equal((true, false), (question.IsOpen, card.factoryResetButton.isPressable));
            for (int i = 0; i < yes; i++)
            {
                driver.Click(question.confirmButton);
                driver.Run(1.2f);
            }
            // Whoever only goes on keeps his account.
            if (yes < 2)
                driver.Press(Key.Enter);
            driver.Run(0.6f);
            Assert.Equal((false, true), (question.IsOpen, card.factoryResetButton.CanBePressed));
        }
        Assert.True(driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);

        void Play(string? address, string name = "")
        {
            AuthRuntimeContext.Instance.SetSession(
                new()
                {
                    FirebaseUser = new("seven", static _ => Task.FromResult<string?>("seven"))
                    {
                        IsAnonymous = false,
                        Email = address,
                        ProviderData = [new("google", "1", name)],
                    },
                }
            );
            driver.Run(0.1f);
        }
    }

    [Theory]
    [InlineData(Key.Escape, Key.Escape, Key.Enter, Key.Up, Key.Down, Key.Left, Key.Right)]
    [InlineData(
        Key.ControllerStart,
        Key.ControllerEast,
        Key.ControllerSouth,
        Key.ControllerUp,
        Key.ControllerDown,
        Key.ControllerLeft,
        Key.ControllerRight
    )]
    public void Without_a_pointer_keys_and_game_pads_reach_everything(
        Key open,
        Key back,
        Key press,
        Key up,
        Key down,
        Key left,
        Key right
    )
    {
        using var driver = GameDriver.Start("playground");
        driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        Press(open);
        driver.Run(0.5f);
        SettingsPopupUI settings = driver.Find<SettingsPopupUI>();
        GoTo(settings.music.slider);
        for (int i = 0; i < 10; i++)
            Press(left);
        GoTo(settings.frameRate.All[0]);
        Press(press);
        GoTo(settings.account.uidCopyButton);
        Press(press);
        Assert.Equal(
            ("0", 30, "플레이어 ID: seven"),
            (settings.music.valueText.Value, driver.Game.Application.PicturesPerSecond, Game.Of<IDesktop>().Clipboard)
        );
        GoTo(settings.controlButton);
        Press(press);
        driver.Run(0.5f);
        GoTo(driver.Find<SettingsControlPopup>().positionLeftButton);
        Press(press);
        Press(back);
        driver.Run(0.5f);
        GoTo(settings.languageButton);
        Press(press);
        driver.Run(0.5f);
        List<SlotUI> languages = [];
        driver.Find<SettingsLanguagePopup>().Object.GetAllInChildren(languages);
        GoTo(languages.Single(static slot => slot.language == LanguageType.English).button);
        Press(press);
        Assert.Equal((-10, Texts.English), (ControllerAppearanceSettings.HorizontalOffset, Game.Of<Texts>().Language));

        // As somebody does who looks where the frame is.
        void GoTo(Touchable element)
        {
            Box frame = KeyCursor.Instance.frame;
            for (int moves = 0; moves < 20; moves++)
            {
                Vector2 way = element.Object.Get<Box>().AreaOnCanvas.Middle - frame.AreaOnCanvas.Middle;
                if (frame.IsActive && way.Length() < 1)
                    return;
                Press(
                    !frame.IsActive || way.Y < -40 ? down
                    : way.Y > 40 ? up
                    : way.X < 0 ? left
                    : right
                );
            }
            Assert.Fail($"{element.Object} can't be reached.");
        }

        void Press(Key key)
        {
            driver.Press(key);
            driver.Run(0.1f);
        }
    }

    /// <summary>No screen offers it yet, so the test shows the button.</summary>
    [Fact]
    public void Rewards_follow_the_device_to_another_time_zone()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        Button move = Open<SettingsPopupUI>(driver)
            .Object.GetInChildren<RewardTimeZoneQuestions>()
            .rewardTimeZoneButton;
        move.Object.IsOn = true;
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        // The server's own word: he lives where his device is.
        Assert.Equal((false, "Your rewards already follow this time zone."), Ask(null));
        Assert.Equal((false, "That didn't work. Please try again in a moment."), Ask("""{"ok":false}"""));
        Assert.Equal(
            (true, "Now: Asia/Tokyo\nNext: —\nFrom: —\nCan be changed again: 2026-01-31 09:30"),
            Ask("""{"ok":true,"current":"Asia/Tokyo","cooldownUntil":1769851800000}""")
        );
        driver.Click(question.cancelButton);
        Assert.Equal(
            (true, "Now: Asia/Tokyo\nNew: UTC\nIt applies from tomorrow. You can change it again after 30 days."),
            Ask("""{"ok":true,"current":"Asia/Tokyo","canRequestChange":true}""")
        );
        Assert.Equal((0, false), (Moves(), move.isPressable));
        driver.Click(question.confirmButton);
        driver.Run(1);
        Assert.Equal((1, true), (Moves(), move.isPressable));

        int Moves() =>
            driver.Server.Calls.Count(static call =>
                call is { Function: "accountRewardTimeZoneRequestChange", Status: 200 }
            );

        (bool IsAsked, string Text) Ask(string? told)
        {
            driver.Run(3);
            driver.Server.Instead = told is null
                ? null
                : new Dictionary<string, string> { ["accountRewardTimeZoneGet"] = $$"""{"ok":true,"data":{{told}}}""" };
            driver.Click(move);
            driver.Run(1);
            return (
                question.IsOpen,
                question.IsOpen
                    ? question.descriptionText.Value
                    : driver.Find<PopupCanvasManager>().systemMessageUI.Object.GetInChildren<Text>().Value
            );
        }
    }

    [Theory]
    [InlineData("hero@castle.org", "****@castle.org")]
    [InlineData("warrior@castle.org", "wa***or@castle.org")]
    [InlineData(" 1234567 ", "12***67")]
    [InlineData("@hero", "@h*ro")]
    [InlineData("abcd", "****")]
    public void A_login_is_shown_masked(string login, string shown) => Assert.Equal(shown, MaskedName.Of(login));

    [Theory]
    [InlineData("Ann", "A**")]
    [InlineData("Annika", "An**ka")]
    [InlineData("hero@castle.org", "****@castle.org")]
    public void A_name_is_never_stars_alone(string login, string shown) =>
        Assert.Equal(shown, MaskedName.OfLogin(login));

    static GameDriver Load(IFiles files)
    {
        var driver = GameDriver.Start("ground", files: files);
        SaveLoadDataManager.Instance.InitializeFromLocal();
        return driver;
    }

    static T Open<T>(GameDriver driver)
        where T : PopupUI
    {
        T popup = Popups.Open<T>();
        driver.Run(0.5f);
        return popup;
    }

    static void Slide(GameDriver driver, SettingSlider value, float part)
    {
        Area line = value.slider.Object.Get<Box>().AreaOnCanvas;
        driver.Tap(new(line.Least.X + part * line.Size.X + (part > 0 ? 0.1f : 1), line.Middle.Y));
    }
}
