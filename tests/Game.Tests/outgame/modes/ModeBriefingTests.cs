/*
 * Checks the text that a special mode shows when a run begins: what to do there and, where
 * something can still be earned, how much. ModeGame enters a mode and the tests read the popup
 * through Told, mostly comparing it with ModeBriefing.WhatToDo, which gives the instructions
 * without the reward. Progress that decides about rewards has to be set before entering, as the
 * text is made for the run that starts.
 */
using Engine;
using Xunit;

public sealed class ModeBriefingTests : IDisposable
{
    readonly ModeGame _game = new();

    static string Told => PopupCanvasManager.Instance.eventModeDescriptionPopup.messageText.Value;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(GameModeType.GoldenGhoul)]
    [InlineData(GameModeType.TrialOfBlasphemer)]
    [InlineData(GameModeType.Classic)]
    public void A_mode_that_pays_says_how_much(GameModeType mode)
    {
        _game.Enter(mode);
        // The amount stands at the very end, so a text without a reward would not end in a digit.
        Assert.Matches(@"\d$", Told);
    }

    [Fact]
    public void A_text_with_a_place_for_seconds_gets_those_of_its_mode()
    {
        SpecialMode[] modes =
        [
            .. SpecialMode.All.Where(static mode =>
                Game.Of<Texts>().Find($"mode.about.{mode.Type}")?.Contains("{0}", StringComparison.Ordinal) == true
            ),
        ];
        // Assert.All accepts an empty list, so without this line the check below could pass with
        // nothing to check.
        Assert.NotEmpty(modes);
        Assert.All(modes, static mode => Assert.True(mode.BossSeconds > 0));
    }

    /// <summary>Some languages have three words for seconds to choose from.</summary>
    [Fact]
    public void What_to_do_in_a_mode_is_whole_in_every_language()
    {
        Texts texts = Game.Of<Texts>();
        foreach (string language in texts.Languages)
        {
            texts.Language = language;
            // A brace that is left over means that a place in the text was never filled.
            Assert.All(SpecialMode.All, static mode => Assert.DoesNotContain('{', ModeBriefing.WhatToDo(mode.Type)));
        }
    }

    [Fact]
    public void A_later_chapter_of_the_challenge_promises_its_own_rewards()
    {
        ChallengeChapterDefinition chapter = _game.Driver.Content.All<ChallengeChapterDefinition>().First();
        ModeGame.Save.Server.classicCheckpointClaimedThrough = [new() { challengeLevel = 1, claimedThroughFloor = 40 }];
        Assert.True(
            _game.Driver.Ask(_ =>
                Game.Own<ModeEntryFlow>()
                    .Enter(
                        new(new() { mode = GameModeType.Classic }, Level: 1)
                        {
                            // Lays out the later chapter in place of the usual one, so the promise
                            // has to come from this chapter's checkpoints.
                            LayOut = () => StageManager.Instance.Segments.Prepare(chapter, forceReset: true),
                        }
                    )
            )
        );
        _game.WaitForRun();
        // The space before the sum keeps a longer number with the same ending from passing, as 130
        // would for 30.
        Assert.EndsWith($" {chapter.Checkpoints.Sum(static floor => floor.Rewards.Sum(one => one.amount))}", Told);
    }

    [Fact]
    public void Waves_that_have_paid_before_promise_nothing()
    {
        // The reward for the first clear of level 1 is marked as claimed before the run, so only
        // the bare instructions may appear.
        WaveModeProgressCache.ApplyServerProgress(
            new() { chapterId = WaveModeConfirmPopupUI.Chapters[0].ChapterId, firstClearRewardClaimedLevels = [1] }
        );
        _game.Enter(GameModeType.TrialOfBlasphemer);
        Assert.Equal(ModeBriefing.WhatToDo(GameModeType.TrialOfBlasphemer), Told);
    }

    /// <summary>He has paused since he couldn't read it. Later the waves say how they begin.</summary>
    [Theory]
    [InlineData(1, "Take as many blessings")]
    [InlineData(9, "Step")]
    public void A_mode_tells_in_the_language_that_the_player_has_just_chosen(float seconds, string begin)
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        _game.Driver.Run(seconds);
        // The language changes while the settings cover the run, so the text already on show has
        // to be written anew after they close.
        SettingsPopupUI settings = _game.Driver.OpenPopup<SettingsPopupUI>();
        PreferredLanguage.Choose(LanguageType.English);
        settings.Close();
        _game.Driver.Run(0.5f);
        Assert.StartsWith(begin, Told);
    }

    [Fact]
    public void Deeper_floors_of_the_mine_need_no_words()
    {
        _game.Enter(GameModeType.StoneDaily);
        Assert.Equal(ModeBriefing.WhatToDo(GameModeType.StoneDaily), Told);
        // Kept for comparison, as the next floor is recognised by its different room data.
        Room first = ModeGame.Run.CurrentRoom.roomData;
        ModeGame.Run.RequestReloadHiddenMineFloor();
        // Both conditions are needed: right after the request the old room may still be there with
        // no transition begun.
        _game.Driver.StepUntil(() => !ModeGame.Run.onTransition && ModeGame.Run.CurrentRoom?.roomData != first, 15);
        _game.Driver.Run(1);
        Assert.Equal("", Told);
    }
}
