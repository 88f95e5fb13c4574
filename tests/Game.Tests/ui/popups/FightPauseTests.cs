using Engine;
using Xunit;

/// <summary>
/// Popups in the middle of a fight, and somebody who sees red after 0.42 s and presses a key for 0.09 s.
/// </summary>
public sealed class FightPauseTests : IDisposable
{
    /// <summary>With this seed he begins in a room whose foes leave him alone for a while.</summary>
    readonly GameDriver _driver = GameDriver.Start("stage", seed: 8);

    public FightPauseTests()
    {
        _driver.WaitForRoom();
        // His first step wakes the foes.
        _driver.Press(Key.W);
        _driver.Run(0.5f);
    }

    static Player Hero => GameManager.Instance.ActivePlayer;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Cards_wait_until_the_hero_has_stepped_out_of_danger()
    {
        KarmaManager karma = KarmaManager.Instance;
        Grid red = Hero.ThisGrid;
        DangerArea.Show(red, 0.8f);
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        StepAside();
        Assert.Equal((false, CharacterState.Moving), (karma.Choices.IsAsking, Hero.CurrentState));
        _driver.StepUntil(() => karma.Choices.IsAsking, 0.5f);
        Assert.Equal((true, CharacterState.Idle), (Hero.ThisGrid != red, Hero.CurrentState));
    }

    /// <summary>An order that was paid in the camp may be answered only now.</summary>
    [Fact]
    public void What_was_bought_is_shown_when_the_hero_has_stepped_out_of_danger()
    {
        RewardPopup bought = Popups.Get<RewardPopup>();
        Grid red = Hero.ThisGrid;
        DangerArea.Show(red, 0.8f);
        PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarGem, 100)]);
        StepAside();
        Assert.Equal((false, CharacterState.Moving), (bought.IsOpen, Hero.CurrentState));
        _driver.StepUntil(() => bought.IsOpen, 2);
        Assert.NotSame(red, Hero.ThisGrid);
    }

    [Fact]
    public void Cards_wait_until_the_player_has_read_what_comes_at_the_same_moment()
    {
        KarmaManager karma = KarmaManager.Instance;
        RewardPopup bought = Popups.Get<RewardPopup>();
        PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarGem, 100)]);
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.StepUntil(() => bought.IsOpen, 2);
        _driver.Run(1);
        Assert.False(karma.Choices.IsAsking);
        bought.Close();
        _driver.StepUntil(() => karma.Choices.IsAsking, 2);
    }

    /// <summary>The red goes just before its blow, which would then land as soon as the cards have closed.</summary>
    [Fact]
    public void Cards_never_come_between_the_red_and_its_blow()
    {
        Grid beside = _driver[Hero.ThisGrid.x + 1, Hero.ThisGrid.y];
        _driver.Put<Enemy>("ghoul", beside.x, beside.y);
        Hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        int health = Hero.CurrentHp;
        _driver.StepUntil(static () => Red.LiesOn(Hero.ThisGrid), maxSeconds: 3);
        KarmaManager karma = KarmaManager.Instance;
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.StepUntil(() => karma.Choices.IsAsking, maxSeconds: 2);
        Assert.True(Hero.CurrentHp < health);
    }

    [Fact]
    public void Who_never_stops_gets_his_cards_after_a_while_but_not_in_the_red()
    {
        KarmaManager karma = KarmaManager.Instance;
        _driver.KeyDown(Key.D);
        _driver.Run(0.5f);
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.Run(2.5f);
        DangerArea.Show(Hero.ThisGrid, 1);
        _driver.Run(0.9f);
        Assert.False(karma.Choices.IsAsking);
        _driver.StepUntil(() => karma.Choices.IsAsking, 0.5f);
    }

    /// <summary>The settings stop him, and that is no lull.</summary>
    [Fact]
    public void Cards_wait_until_the_player_goes_on_who_has_paused_the_fight()
    {
        KarmaManager karma = KarmaManager.Instance;
        _driver.KeyDown(Key.D);
        _driver.Run(0.5f);
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.Press(Key.Escape);
        _driver.Run(8);
        Assert.Equal((true, false), (Popups.Get<SettingsPopupUI>().IsOpen, karma.Choices.IsAsking));
        _driver.Press(Key.Escape);
        _driver.StepUntil(() => karma.Choices.IsAsking, 1);
    }

    [Fact]
    public void After_a_long_pause_cards_still_wait_until_the_red_has_gone()
    {
        KarmaManager karma = KarmaManager.Instance;
        DangerArea.Show(Hero.ThisGrid, 1);
        karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.Press(Key.Escape);
        _driver.Run(8);
        _driver.Press(Key.Escape);
        _driver.StepUntil(() => karma.Choices.IsAsking, 3);
        Assert.False(Red.LiesOn(Hero.ThisGrid));
    }

    /// <param name="isClear">The only foe left has come from a secret corner.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_comes_back_from_a_popup_has_time_for_one_step_before_anything_lands(bool isClear)
    {
        if (isClear)
        {
            RoomController room = GameManager.Instance.CurrentRoom;
            room.KillAllEnemies();
            _driver.StepUntil(() => room.IsCleared, 3);
            Enemy foe = _driver.Put<Enemy>("panic", Hero.ThisGrid.x + 2, Hero.ThisGrid.y);
            foe.SetAIEnabled(false);
            room.RegisterSpawnedEnemy(foe, countTowardsClear: false);
        }
        Grid red = Hero.ThisGrid;
        DangerArea.Show(red, 0.1f);
        _driver.OpenPopup<BlessInventoryPopup>().Close();
        _driver.WaitForPlay();
        StepAside();
        Assert.Equal((true, true, 1f), (Red.LiesOn(red), Hero.ThisGrid != red, _driver.Game.Clock.Scale));
    }

    /// <summary>The player may look something up beside the game, and wants to come back to what he has left.</summary>
    [Fact]
    public void A_fight_goes_on_while_another_window_is_in_front()
    {
        Hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        int health = Hero.CurrentHp;
        _driver.Game.Application.SetFocus(false);
        _driver.Put<Enemy>("ghoul", Hero.ThisGrid.x + 1, Hero.ThisGrid.y);
        _driver.StepUntil(() => Hero.CurrentHp < health, maxSeconds: 5);
    }

    [Fact]
    public void Whoever_comes_back_to_a_minimised_window_has_as_much_time()
    {
        Grid red = Hero.ThisGrid;
        DangerArea.Show(red, 0.1f);
        _driver.Game.Application.SetPaused(true);
        _driver.Rest();
        _driver.Game.Application.SetPaused(false);
        StepAside();
        Assert.Equal((true, true), (Red.LiesOn(red), Hero.ThisGrid != red));
    }

    /// <summary>Time hardly moves yet, but a hand holds the key for as long as always.</summary>
    [Fact]
    public void Whoever_comes_back_from_a_popup_charges_as_soon_as_ever()
    {
        _driver.OpenPopup<BlessInventoryPopup>().Close();
        _driver.WaitForPlay();
        _driver.KeyDown(Key.D);
        _driver.Run(0.25f);
        Assert.Equal((CharacterState.Casting, 1f), (Hero.CurrentState, _driver.Game.Clock.Scale));
    }

    void StepAside()
    {
        _driver.LetPlayerSee();
        _driver.Press(Key.W, 0.09f);
        _driver.Step();
    }
}
