/*
 * Checks the settings popup against the running game: pause, hero numbers, blessings, language,
 * volumes, frame rate, notices and the time zone of rewards. Tests of what is kept hand one
 * ForgetfulFiles to games in turn, or write into a KeyValueStore and flush it before the game
 * starts; Load then starts the game and initialises its save. The time zone tests go through
 * AskForTimeZone, which can replace the server's answer and returns the question or the message
 * that follows. Popups need time to open and close, so a Run stands between such a step and its
 * check.
 */
using Engine;
using Xunit;

public sealed class SettingsTests
{
    [Theory]
    [InlineData(Key.Escape)]
    [InlineData(Key.ControllerStart)]
    public void The_key_that_holds_the_game_also_goes_on(Key key)
    {
        using var driver = GameDriver.Start("playground");
        Press();
        SettingsPopupUI settings = driver.Find<SettingsPopupUI>();
        // The pause lies in the scale of the clock: 0 with the settings open, 1 again once they
        // are closed.
        Assert.Equal((true, 0), (settings.IsOpen, driver.Game.Clock.Scale));
        Press();
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        // One press closes one thing.
        driver.Click(driver.Find<PlaygroundScreen>().popups);
        driver.Run(1);
        Press();
        Assert.False(settings.IsOpen);

        // The settings don't open behind a cover, where nobody would see them.
        driver.Find<TransitionCanvasManager>().Cover(TransitionType.Fade);
        driver.Run(1);
        Press();
        // The scale is checked too, because a refused press that still stopped the clock would
        // hold the game with nothing on the screen to explain it.
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        void Press()
        {
            driver.Press(key);
            driver.Run(0.5f);
        }
    }

    /// <summary>In a fight the numbers stand beside pictures, without their names.</summary>
    [Fact]
    public void Who_holds_the_game_reads_what_the_numbers_of_his_hero_are_called()
    {
        using var driver = GameDriver.Start("playground", language: "en");
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(0.5f);
        var lines = new List<Text>();
        settings.numbers.Object.GetAllInChildren(lines);
        // The texts are compared in the order in which they are collected, each name followed by
        // its value, so a row that is moved or added changes the result.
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
    public void Who_holds_the_game_can_read_what_his_blessings_do()
    {
        using var game = new BoardGame();
        game.Driver.Open<FixedCanvasManager>();
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        game.Driver.Run(0.5f);
        Assert.False(settings.blessings.IsActive);
        settings.Close();
        game.Driver.Run(0.5f);
        // The blessing is laid while the settings are closed, and they have to offer the button
        // when they open again. Index 4 is also the slot that is clicked further down.
        game.Lay(4, "long-sword", BlessTag.Power);
        settings.Open();
        game.Driver.Run(0.5f);
        game.Driver.Click(settings.blessings);
        game.Driver.Run(1);
        BlessInventoryPopup board = Popups.Get<BlessInventoryPopup>();
        // It leads back to the pause.
        Assert.Equal("확인", board.closeButton.Object.GetInChildren<Text>().Value);
        game.Driver.Click(board.Object.GetInChildren<BingoBoardView>().slots[4]);
        game.Driver.Run(0.5f);
        Assert.Equal((true, false), (Popups.Get<BlessInfoPopup>().IsOpen, settings.contentRoot.IsActive));
    }

    [Fact]
    public void A_newcomer_reads_what_he_is_told_in_the_language_that_he_has_just_chosen()
    {
        using GameDriver driver = Newcomer.Wake();
        WorldSpaceCanvasRoot canvas = driver.Find<WorldSpaceCanvasRoot>();
        // The words have to be on the screen before the language changes; otherwise the test would
        // only show that new words come in the new language.
        driver.StepUntil(() => canvas.HasActiveSpeechBubble, 10);
        driver.Press(Key.Escape);
        driver.Run(0.5f);
        driver.Click(driver.Find<SettingsPopupUI>().languageButton);
        driver.Run(0.5f);
        driver.Click(driver.FindAll<SlotUI>().Find(static slot => slot.language == LanguageType.English));
        for (int popups = 0; popups < 2; popups++)
        {
            driver.Press(Key.Escape);
            driver.Run(0.5f);
        }
        Text words = canvas.CurrentSpeechBubble.messageText;
        Assert.Equal("Cold floor. They took my lantern!", words.Value);
        // The box has to be as wide as the new words want to be within 400. So the bubble must be
        // measured again, not just given other words.
        Assert.Equal(words.Preferred(400).X, words.Object.Need<Box>().Size.X, 1f);
    }

    [Fact]
    public void What_a_mode_tells_waits_behind_the_pause()
    {
        using var driver = GameDriver.Start("playground");
        PopupCanvasManager popups = driver.Find<PopupCanvasManager>();
        popups.SetEventModeDescription("Beat it!");
        popups.ShowTutorialMilestone(TutorialMilestoneType.GoToAlter);
        driver.Run(0.1f);
        // The damage of a raid hides together with the banners.
        Assert.Same(popups.banners.toldGroup, popups.raidRecord.Object.GetInParents<Group>());
        Assert.Equal((1, true), (popups.banners.toldGroup.alpha, popups.tutorialMilestoneUI.IsActive));
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        driver.Run(0.5f);
        // The banners go out of sight through the alpha of their group, while the tutorial box is
        // switched off as a whole.
        Assert.Equal((0, false), (popups.banners.toldGroup.alpha, popups.tutorialMilestoneUI.IsActive));
        settings.Close();
        driver.Run(0.5f);
        Assert.Equal(1, popups.banners.toldGroup.alpha);
    }

    [Fact]
    public void Settings_count_at_once_and_still_in_the_next_game()
    {
        var files = new ForgetfulFiles();
        using (GameDriver driver = Load(files))
        {
            SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
            driver.Slide(settings.music.slider, 0.3f);
            driver.Slide(settings.sounds.slider, 0);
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
            driver.Click(settings.languageButton);
            driver.Run(0.5f);
            List<SlotUI> languages = [];
            driver.Find<SettingsLanguagePopup>().Object.GetAllInChildren(languages);
            driver.Click(languages.Single(static slot => slot.language == LanguageType.English));
            Assert.Equal("en-US", Game.Of<Texts>().Language);
            driver.FinishSaving();
        }
        using GameDriver next = Load(files);
        SettingsPopupUI again = next.OpenPopup<SettingsPopupUI>();
        // First comes what the popup shows, then what the game really uses. Both are needed: the
        // right tab could be marked while the old frame rate still runs. A sound slider left at 0
        // comes back as mute.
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
            (0.3f, true, 120, "en-US"),
            (
                SoundManager.Instance.GetBGMVolume(),
                SoundManager.Instance.GetSFXMute(),
                next.Game.Application.PicturesPerSecond,
                Game.Of<KeyValueStore>().GetText("pref_locale_code")
            )
        );
    }

    /// <summary>A later version may have stored it.</summary>
    [Fact]
    public void An_unknown_frame_rate_counts_as_the_usual_one_and_the_other_settings_are_shown()
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        // The number 7 fits none of the frame rates, so the tab at index 1 with its 60 pictures a
        // second has to take its place.
        store.SetInt("FrameRateMode", 7);
        // The game is given the files and not this store, so the value has to be written out
        // first.
        store.Flush();
        using GameDriver driver = Load(files);
        // Set after Load, which initialises the save, and before the popup opens and reads it. The
        // 3 proves that the odd frame rate doesn't keep the other settings from being filled in.
        SaveLoadDataManager.Instance.Local.bgmVolume = 0.3f;
        SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
        Assert.Equal(
            (1, "3", 60),
            (
                settings.frameRate.All.ToList().FindIndex(static tab => tab.isSet),
                settings.music.valueText.Value,
                driver.Game.Application.PicturesPerSecond
            )
        );
    }

    [Fact]
    public void The_single_volume_of_older_games_becomes_that_of_music_and_sounds()
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        store.SetFloat(SoundManager.MasterVolumeParam, 0.35f);
        store.Flush();
        // The first start converts the old value and the second one finds the result, which
        // FinishSaving has stored. It must not be converted again: both times the music stays at
        // 0.35 and the master volume at 1.
        for (int start = 0; start < 2; start++)
        {
            using GameDriver driver = Load(files);
            SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
            // The popup counts in tenths: 0.35 makes 3.5, which is shown as 4.
            Assert.Equal(
                ("4", "4", 0.35f, 1),
                (
                    settings.music.valueText.Value,
                    settings.sounds.valueText.Value,
                    SoundManager.Instance.GetBGMVolume(),
                    SoundManager.Instance.GetMasterVolume()
                )
            );
            driver.FinishSaving();
        }
    }

    /// <summary>The save of an account knows nothing of what was chosen on this device.</summary>
    [Fact]
    public void The_volume_of_an_account_replaces_those_of_the_device_and_its_music_rises_slowly()
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        foreach (string volume in (string[])[SoundManager.SFXVolumeParam, SoundManager.UIVolumeParam])
            store.SetFloat(volume, 0.2f);
        store.SetInt(SoundManager.BGMVolumeMuteKey, 1);
        store.Flush();
        // Load would be wrong here: the volumes of the device have to be heard first, before
        // InitializeFromLocal brings in those of the account.
        using var driver = GameDriver.Start("ground", files: files);
        SoundMixer mixer = Game.Of<SoundMixer>();
        Assert.Equal((0, 0.2f, 0.2f), Heard());
        SaveLoadDataManager.Instance.InitializeFromLocal();
        driver.Run(1);
        Assert.Equal((1, 1), (Heard().Effects, Heard().Buttons));
        // Music is about halfway after one second and full after 2.1, whereas effects and buttons
        // are at 1 already.
        Assert.InRange(Heard().Music, 0.3f, 0.7f);
        driver.Run(1.1f);
        Assert.Equal((1, 1, 1), Heard());
        // A tuple is evaluated from left to right, so the popup is open by the time the second
        // value looks for it.
        Assert.Equal(
            ("10", "10"),
            (
                driver.OpenPopup<SettingsPopupUI>().music.valueText.Value,
                driver.Find<SettingsPopupUI>().sounds.valueText.Value
            )
        );

        (float Music, float Effects, float Buttons) Heard() =>
            (
                mixer.GetVolume(SoundGroup.Music),
                mixer.GetVolume(SoundGroup.Effects),
                mixer.GetVolume(SoundGroup.Interface)
            );
    }

    [Fact]
    public void Notices_can_be_wanted_only_where_there_are_any()
    {
        using var driver = GameDriver.Start("ground");
        foreach (bool canTell in (bool[])[true, false])
        {
            ((TestDesktop)Game.Of<IDesktop>()).CanTell = canTell;
            // The toggle has to follow the device when the settings open, even if they were open
            // before in the same game.
            SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
            Assert.Equal(canTell, settings.noticeToggle.Object.IsActive);
            settings.Close();
            driver.Run(0.5f);
        }
    }

    [Fact]
    public void A_time_zone_that_cannot_change_now_is_explained()
    {
        using var camp = new OfferCamp();
        Button move = ShowTimeZoneButton(camp.Driver);
        // This is the server's own answer: the device is in the same time zone.
        Assert.Equal((false, "Your rewards already follow this time zone."), AskForTimeZone(camp.Driver, move, null));
        // The call itself succeeds here and only the data inside says no. That has to end in a
        // general message, not in a question.
        Assert.Equal(
            (false, "That didn't work. Please try again in a moment."),
            AskForTimeZone(camp.Driver, move, """{"ok":false}""")
        );
        // Without canRequestChange the popup only explains. A dash stands for a value that the
        // answer lacks, and cooldownUntil, in Unix milliseconds, is written out as a time in UTC.
        Assert.Equal(
            (true, "Now: Asia/Tokyo\nNext: —\nFrom: —\nCan be changed again: 2026-01-31 09:30"),
            AskForTimeZone(camp.Driver, move, """{"ok":true,"current":"Asia/Tokyo","cooldownUntil":1769851800000}""")
        );
    }

    [Fact]
    public void The_player_is_asked_before_his_time_zone_changes()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        Button move = ShowTimeZoneButton(driver);
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        Ask();
        driver.Click(question.cancelButton);
        driver.Run(1);
        Assert.Equal((0, true), (Moves(), move.isPressable));
        Ask();
        // While the question is open the button is locked, so the same thing can't be asked twice
        // at once.
        Assert.Equal((0, false), (Moves(), move.isPressable));
        driver.Click(question.confirmButton);
        driver.Run(1);
        Assert.Equal((1, true), (Moves(), move.isPressable));

        // The answer names no new zone, so the UTC in the question has to come from the game
        // itself.
        void Ask() =>
            Assert.Equal(
                (true, "Now: Asia/Tokyo\nNew: UTC\nIt applies from tomorrow. You can change it again after 30 days."),
                AskForTimeZone(driver, move, """{"ok":true,"current":"Asia/Tokyo","canRequestChange":true}""")
            );

        // Counts only changes that the server accepted. They reach its own function, since
        // AskForTimeZone replaces nothing but the query for the current zone.
        int Moves() =>
            driver.Server.Calls.Count(static call =>
                call is { Function: "accountRewardTimeZoneRequestChange", Status: 200 }
            );
    }

    /// <summary>
    /// Starts the game first, as the save manager belongs to it, and then initialises the save. The
    /// caller disposes of the driver.
    /// </summary>
    static GameDriver Load(IFiles files)
    {
        var driver = GameDriver.Start("ground", files: files);
        SaveLoadDataManager.Instance.InitializeFromLocal();
        return driver;
    }

    /// <summary>Opens the settings with a button that no screen offers yet.</summary>
    static Button ShowTimeZoneButton(GameDriver driver)
    {
        Button move = driver
            .OpenPopup<SettingsPopupUI>()
            .Object.GetInChildren<RewardTimeZoneQuestions>()
            .rewardTimeZoneButton;
        move.Object.IsOn = true;
        return move;
    }

    /// <param name="answer">What the server says about the time zone; null for its own answer.</param>
    /// <returns>Whether the player is asked, and the question, or else the message that he gets.</returns>
    static (bool IsAsked, string Text) AskForTimeZone(GameDriver driver, Button move, string? answer)
    {
        driver.Run(3);
        // Null brings back the server's own answers, so that an earlier replacement doesn't
        // linger. Otherwise the text becomes the data of a successful reply: {"ok":false} is sent
        // as {"ok":true,"data":{"ok":false}}.
        driver.Server.Instead = answer is null
            ? null
            : new Dictionary<string, string> { ["accountRewardTimeZoneGet"] = $$"""{"ok":true,"data":{{answer}}}""" };
        driver.Click(move);
        driver.Run(1);
        // This popup is shared with the deletion of an account, so only its text tells which
        // question is meant. If it stays shut, the message on the screen is taken as the outcome.
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        return question.IsOpen ? (true, question.descriptionText.Value) : (false, driver.Message);
    }
}
