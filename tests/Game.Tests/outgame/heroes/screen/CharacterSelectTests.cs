/*
 * Plays the hero choice at the camp fire by taps and checks both what the screen shows and what
 * the save holds. xUnit builds a new instance for each test, so the constructor opens the screen
 * and Dispose closes the game around each one. Screen and Save are looked up through CampHeroes at
 * each use and need that opening first. A test usually wins or chooses a hero, presses buttons,
 * lets game time run and then compares. The tests about payments first slow down, cut or lose the
 * server's answers through the driver.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Choosing, winning and raising heroes at the camp fire, with the real server.</summary>
public sealed class CharacterSelectTests : IDisposable
{
    readonly CampHeroes _camp = new();
    readonly GameDriver _driver;

    public CharacterSelectTests() => _driver = _camp.Open().Driver;

    static CharacterSelectUIController Screen => CampHeroes.Screen;
    static SaveLoadDataManager Save => CampHeroes.Save;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;
    /// <summary>
    /// The cost is looked up by the level the hero has now: index 1 pays for the step from level 1
    /// to 2. The first lamp is index 0.
    /// </summary>
    static int SecondLamp => Heroes.GetBreakthroughCost(PlayerType.Archer, 1);

    public void Dispose() => _camp.Dispose();

    [Fact]
    public void Heroes_that_are_won_come_first_and_then_those_with_more_stars()
    {
        Assert.Equal(
            "Warrior Mage Kaen Karon Tsubaki Silvia Shaman Shinobi Niv Archer Dwarf E100 Dudi",
            string.Join(' ', Screen.Slots.Select(slot => slot.playerType))
        );
        // The heroes that are won are two, so they fill the first two places of the order above,
        // and the counter shows the same two out of thirteen cards.
        Assert.Equal(2, Screen.Slots.Count(slot => Screen.IsUnlocked(slot.playerType)));
        Assert.Equal("<sprite=icons/helmet> 2/13", Screen.ownedSlotCountText.Value);
        // Single fails on no match as well as on two, so this also proves that one card alone is
        // marked as the current one.
        Assert.Equal(PlayerType.Warrior, Assert.Single(Screen.Slots, slot => slot.current.Object.IsOn).playerType);
        Assert.Equal(
            "Archer Dwarf",
            string.Join(' ', Screen.Slots.Where(slot => slot.pin.Object.IsOn).Select(slot => slot.playerType))
        );
    }

    [Fact]
    public void A_hero_can_be_looked_at_and_only_be_won_with_enough_fragments()
    {
        _camp.Choose(PlayerType.Kaen);
        // A locked hero can be selected, but the confirm button gives way to the unlock button,
        // which stays visible and merely refuses to be pressable.
        Assert.False(Screen.confirmButton.IsActive);
        Assert.True(Screen.training.unlockButton.IsActive);
        Assert.False(Screen.training.unlockButton.isPressable);
        // A press on the locked button shows which fragments are missing.
        _driver.Click(Screen.training.unlockButton);
        _driver.Run(0.5f);
        Assert.Equal((int)ItemIDType.FragmentKaen, Popups.Get<ItemSubPopupUI>().CurrentItem?.itemID);
        Popups.Get<ItemSubPopupUI>().Close();
        _driver.Run(0.5f);
        _camp.Choose(PlayerType.Archer);
        Assert.True(Screen.training.unlockButton.isPressable);
    }

    [Fact]
    public void Thousands_of_fragments_dont_run_over_the_neighbours()
    {
        // The count is written straight into the save, past the screen, so the selection has to be
        // refreshed before the card can show it. 12,345 becomes 12.3K, while the price of 50 stays
        // as it is.
        Save.Server.fragmentKaen = 12_345;
        Screen.selection.Refresh();
        _driver.Run(0.1f);
        Text count = CampHeroes.CardOf(PlayerType.Kaen).fragmentText;
        Assert.Equal("12.3K/50", count.Value);
        Assert.True(
            count.Object.Parent.Need<Box>().Size.X <= count.Object.GetInParents<Button>().Object.Need<Box>().Size.X
        );
    }

    /// <summary>He has spent some on another device.</summary>
    [Fact]
    public void Whoever_has_fewer_fragments_than_are_shown_reads_that_they_are_too_few()
    {
        // 50 is just the price of Kaen, so by the count held here the button accepts the press.
        // The refusal comes with the answer and reaches the player as a message.
        Save.Server.fragmentKaen = 50;
        _camp.Choose(PlayerType.Kaen);
        _camp.Press(Screen.training.unlockButton);
        Assert.Equal("You don't have enough for that.", _driver.Message);
    }

    /// <summary>There the words are far from the lamp, and read as if he had it all already.</summary>
    [Fact]
    public void In_a_wide_window_words_about_a_lamp_show_whether_it_burns()
    {
        _camp.WinArcher(level: 1);
        // The window changes after the screen is open, and the short run lets the layout follow
        // before the sign is looked at.
        _driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        _driver.Run(0.1f);
        Image sign = Screen.training.lampSign;
        HeroLamp[] lamps = Screen.stage.lamps;
        Assert.True(sign.IsActive);
        // At level 1 the lamp at index 0 burns and the one at index 1 is next. The sign starts
        // with the next lamp and changes to the lit picture once the burning lamp is pressed.
        Assert.Equal(lamps[1].next, sign.picture);
        _camp.Press(lamps[0].button);
        Assert.Equal(lamps[0].lit, sign.picture);
    }

    [Fact]
    public void Fragments_win_the_archer_who_goes_on_with_two_friends()
    {
        _camp.WinArcher(level: 4);
        Assert.True(Save.GetCharacterProgress(PlayerType.Archer).isUnlocked);
        Assert.Equal(4, HeroSelection.LevelOf(PlayerType.Archer));
        Assert.Equal(10, Save.GetFragmentCount(PlayerType.Archer));
        Befriend(0, PlayerType.Warrior);
        Befriend(1, PlayerType.Mage);
        _camp.Press(Screen.views.backButton);
        // The profile is fetched before the hero is confirmed, so that there is a current one
        // whose avatar can be seen to change.
        _driver.Ask(_ => UserProfileService.Instance.TryGetMineAsync());
        _camp.Press(Screen.confirmButton, 1);
        // Until then his profile has shown the warrior.
        _driver.StepUntil(() => UserProfileService.Instance.Current.avatarId == "character_Archer_0", 3);
        // Confirming has to do three things together: put the archer into play, store him as the
        // saved hero and close the popup.
        Assert.Equal(PlayerType.Archer, CampHeroes.Play.ActivePlayer?.playerType);
        Assert.Equal(PlayerType.Archer, Save.GetSavedPlayerType());
        Assert.False(CampHeroes.Popup.IsOpen);
        // Friends are stored per hero and per place, so both are asked for under the archer and
        // with their seat number.
        Assert.Equal(PlayerType.Warrior, Save.Supports.Of(PlayerType.Archer, 0));
        Assert.Equal(PlayerType.Mage, Save.Supports.Of(PlayerType.Archer, 1));
    }

    /// <summary>Otherwise the screen would show a friend who doesn't help.</summary>
    [Fact]
    public void A_friend_may_move_to_the_other_place()
    {
        _camp.WinArcher(level: 4);
        Befriend(0, PlayerType.Warrior);
        Befriend(1, PlayerType.Mage);
        // The dwarf has to be won before he can be a friend. Winning him opens a popup of its own,
        // which must be closed before the screen below can be used again.
        _camp.Choose(PlayerType.Dwarf);
        _camp.Press(Screen.training.unlockButton);
        _camp.Close(Popups.Get<GetHeroPopupUI>());
        _camp.Choose(PlayerType.Archer);
        _camp.Press(Screen.views.infoButton);
        // The seats start as Warrior, Mage. Dwarf in seat 1 makes them Warrior, Dwarf, and Mage in
        // seat 0 then makes them Mage, Dwarf. She was saved in seat 1 until now, so this is a move
        // and must not leave her in both.
        _camp.Press(Screen.friends.seats[1].button);
        _camp.Choose(PlayerType.Dwarf);
        _camp.Press(Screen.friends.seats[0].button);
        _camp.Choose(PlayerType.Mage);
        // Choosing changes just the screen. The save keeps the old pair until the confirm button
        // is pressed.
        Assert.Equal(PlayerType.Warrior, Save.Supports.Of(PlayerType.Archer, 0));
        Assert.Equal(PlayerType.Mage, Save.Supports.Of(PlayerType.Archer, 1));
        _camp.Press(Screen.friends.supportSelectionConfirmButton);
        Assert.Equal(PlayerType.Mage, Save.Supports.Of(PlayerType.Archer, 0));
        Assert.Equal(PlayerType.Dwarf, Save.Supports.Of(PlayerType.Archer, 1));
        // The second tap sends him away at once.
        _camp.Press(Screen.friends.seats[0].button);
        _camp.Press(Screen.friends.seats[0].button);
        // Emptying seat 0 does not move the friend in seat 1 forward: the places are fixed.
        Assert.Null(Save.Supports.Of(PlayerType.Archer, 0));
        Assert.Equal(PlayerType.Dwarf, Save.Supports.Of(PlayerType.Archer, 1));
        Assert.Equal(HeroView.About, Screen.views.View);
    }

    [Fact]
    public void A_double_click_on_a_friend_does_not_send_him_away()
    {
        _camp.WinArcher(level: 3);
        Befriend(0, PlayerType.Warrior);
        DoubleClick(Screen.friends.seats[0].button);
        // The first tap opens the choice for this seat. A second one 0.1 seconds later has to be
        // ignored, whereas two separate presses on a taken seat do send the friend away.
        Assert.Equal((PlayerType.Warrior, true), (Save.Supports.Of(PlayerType.Archer, 0), Screen.friends.IsChoosing));
    }

    /// <summary>Else he would see neither what the lamp brings nor the hero's picture.</summary>
    [Fact]
    public void A_double_click_does_not_close_what_it_has_opened()
    {
        // The second tap lands where the button was, which may now be covered by the picture that
        // has just opened, so it must not count as a tap to close it.
        DoubleClick(Screen.illustrationIconButton);
        Assert.True(Screen.characterIllustPopup.Object.IsOn);
        Screen.characterIllustPopup.Close();
        _camp.WinArcher(level: 0);
        DoubleClick(Screen.training.breakthroughButton);
        _driver.Run(0.5f);
        // Level 1 shows that the pair of taps paid for one lamp and not two, and the result is
        // still open after the wait.
        Assert.Equal((1, true), (HeroSelection.LevelOf(PlayerType.Archer), Screen.training.ascendResultUI.Object.IsOn));
    }

    [Fact]
    public void A_look_that_is_not_for_sale_has_no_price_and_cannot_be_worn()
    {
        List<SkinSlotEntry> looks = LooksOfMage();
        _camp.Press(looks[2].button);
        Assert.True(looks[2].unsold.Object.IsOn);
        Assert.False(looks[2].lockObject.Object.IsOn);
        // For a look without a price the confirm button is merely not pressable. For one that is
        // on offer it is hidden, and the buy button is there.
        Assert.False(Screen.confirmButton.isPressable);
    }

    [Fact]
    public void A_look_is_offered_bought_and_worn()
    {
        List<SkinSlotEntry> looks = LooksOfMage();
        _camp.Press(looks[1].button);
        // Trying on a look changes the selection and not the save, which holds 0 until the look is
        // bought.
        Assert.Equal(1, Screen.selection.Skin);
        Assert.Equal(0, Save.GetLocalSelectedSkinIndex(PlayerType.Mage));
        Assert.True(Screen.wardrobe.buyButton.IsActive);
        Assert.False(Screen.confirmButton.IsActive);
        // An answer may come at any moment. It neither takes the look away nor sells another.
        Screen.RefreshView();
        Assert.Equal((1, true), (Screen.selection.Skin, Screen.selection.Offer is not null));
        // Going to another hero drops both the tried look and its offer, so after the return to
        // the Mage the look has to be pressed again before it can be bought.
        _camp.Choose(PlayerType.Warrior);
        Assert.Equal((0, false), (Screen.selection.Skin, Screen.selection.Offer is not null));
        _camp.Choose(PlayerType.Mage);
        _camp.Press(looks[1].button);
        _camp.Press(Screen.wardrobe.buyButton, 1);
        // Buying also wears the look: the saved index goes from 0 to 1 without a press on confirm,
        // and no ticket is left.
        Assert.Equal(1, Save.GetLocalSelectedSkinIndex(PlayerType.Mage));
        Assert.Equal(0, Save.Server.skinTicket);
        Assert.True(Popups.Get<GetHeroPopupUI>() is { IsOpen: true, CurrentSkinIndex: 1 });
    }

    [Theory]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    public void A_lamp_costs_once(LineState line)
    {
        // Whatever the line does to the request, one click must end in one payment. What is left
        // is worked out beforehand as the owned fragments less one price, and the level has to be
        // 2, not 3.
        _camp.WinArcher(level: 1);
        int left = Save.GetFragmentCount(PlayerType.Archer) - SecondLamp;
        _driver.Server.Behave(line, slowSeconds: 1);
        _driver.Click(Screen.training.breakthroughButton);
        // Sending again takes time on a bad line, so the test waits for the end of the spending
        // instead of a fixed moment, and gives up after 60 seconds.
        _driver.StepUntil(() => !Screen.selection.IsSpending, maxSeconds: 60);
        _driver.Run(0.5f);
        Assert.Equal(left, Save.GetFragmentCount(PlayerType.Archer));
        Assert.Equal(2, HeroSelection.LevelOf(PlayerType.Archer));
    }

    /// <summary>The save changes with the answer.</summary>
    [Fact]
    public void Until_the_answer_comes_the_price_is_only_seen_as_gone()
    {
        _camp.WinArcher(level: 1);
        int owned = Save.GetFragmentCount(PlayerType.Archer);
        _driver.Server.DelaySeconds = 1;
        _driver.Click(Screen.training.breakthroughButton);
        // The answer takes a second, so after 0.1 seconds the purchase is still open. The save
        // holds the full count, the screen takes the price off what it shows, and the button is
        // locked against a second payment.
        _driver.Run(0.1f);
        Assert.Equal(owned, Save.GetFragmentCount(PlayerType.Archer));
        Assert.Equal(owned - SecondLamp, Screen.training.OwnedFragments(PlayerType.Archer));
        Assert.False(Screen.training.breakthroughButton.isPressable);
    }

    [Fact]
    public void Without_a_line_no_lamp_is_lit_or_paid_and_he_can_try_again()
    {
        _camp.WinArcher(level: 1);
        int owned = Save.GetFragmentCount(PlayerType.Archer);
        _driver.Server.IsCut = true;
        _driver.Click(Screen.training.breakthroughButton);
        _driver.StepUntil(() => !Screen.selection.IsSpending, maxSeconds: 60);
        _driver.Run(0.5f);
        // Once the purchase is given up, the price that was held back on the screen has to return
        // in full, and the level stays at 1.
        Assert.Equal(owned, Screen.training.OwnedFragments(PlayerType.Archer));
        Assert.Equal(1, HeroSelection.LevelOf(PlayerType.Archer));
        _driver.Server.IsCut = false;
        // With the line back, the same button works without reopening the screen and takes the
        // price once.
        _camp.Press(Screen.training.breakthroughButton, 1);
        Assert.Equal(owned - SecondLamp, Save.GetFragmentCount(PlayerType.Archer));
        Assert.Equal(2, HeroSelection.LevelOf(PlayerType.Archer));
    }

    [Fact]
    public void A_look_can_be_bought_as_soon_as_a_lost_answer_is_given_up()
    {
        _camp.WinArcher(level: 1);
        _driver.Server.LostRequests = int.MaxValue;
        _driver.Click(Screen.training.breakthroughButton);
        _camp.Press(Screen.views.backButton);
        List<SkinSlotEntry> looks = LooksOfMage();
        _camp.Press(looks[1].button);
        // Lamps and looks share one spending state. While the lamp's payment is unsettled, the
        // look cannot be bought, even though the player has gone to another hero.
        Assert.Equal((true, false), (Screen.selection.IsSpending, Screen.wardrobe.buyButton.isPressable));
        _driver.StepUntil(() => !Screen.selection.IsSpending, maxSeconds: 60);
        _driver.Run(0.5f);
        Assert.True(Screen.wardrobe.buyButton.isPressable);
    }

    /// <summary>The heroes were asked for before the purchase, and are told while that is under way.</summary>
    [Fact]
    public void A_hero_who_was_paid_for_is_there_whatever_an_older_answer_says()
    {
        _camp.Choose(PlayerType.Archer);
        _driver.Server.DelaySeconds = 1;
        Task<bool> older = HeroAnswers.Read(forceRefresh: true);
        _driver.Run(0.5f);
        // The older question has been on its way for half of its one second. Its answer therefore
        // comes about half a second from now, well within the three seconds of the purchase, and
        // still knows nothing of the archer being won.
        _driver.Server.DelaySeconds = 3;
        _driver.Click(Screen.training.unlockButton);
        _driver.StepUntil(() => older.IsCompleted, maxSeconds: 2);
        // This proves that the order was the intended one: the old answer is in and the purchase
        // is not yet settled.
        Assert.True(Screen.selection.IsSpending);
        _driver.Run(10);
        Assert.True(Save.GetCharacterProgress(PlayerType.Archer).isUnlocked);
    }

    /// <summary>Otherwise the next opening would begin by celebrating it.</summary>
    [Fact]
    public void An_answer_that_comes_after_closing_is_kept_and_says_nothing()
    {
        _camp.WinArcher(level: 0);
        int left = Save.GetFragmentCount(PlayerType.Archer) - Heroes.GetBreakthroughCost(PlayerType.Archer, 0);
        _driver.Server.DelaySeconds = 3;
        _driver.Click(Screen.training.breakthroughButton);
        // The popup closes while the answer is still three seconds away, and the five seconds that
        // follow are enough for it to arrive with no screen open.
        CampHeroes.Popup.Close();
        _driver.Run(5);
        Assert.Equal(1, HeroSelection.LevelOf(PlayerType.Archer));
        Assert.Equal(left, Save.GetFragmentCount(PlayerType.Archer));
        _driver.Server.DelaySeconds = 0;
        _camp.Open();
        // The level and the price were kept, but no result may be waiting when the screen opens
        // again.
        Assert.False(Screen.training.ascendResultUI.Object.IsOn);
    }

    [Fact]
    public void The_hero_who_stands_there_has_what_the_lamp_brings()
    {
        _camp.WinArcher(level: 1);
        _camp.Press(Screen.views.backButton);
        // Confirming puts the archer into play, so that the lamp lit afterwards has to reach a
        // hero who is already standing there.
        _camp.Press(Screen.confirmButton, 1);
        Player hero = CampHeroes.Play.ActivePlayer;
        float before = hero.CriticalRate;
        int health = hero.CurrentHp;
        _camp.Open();
        _camp.Press(Screen.views.infoButton);
        _camp.Press(Screen.training.breakthroughButton);
        // The step from level 1 to 2 adds 10 to his critical rate and must not heal or hurt him.
        // The player is asked for anew, so this also holds if the object in play was replaced.
        Assert.Equal(before + 10, CampHeroes.Play.ActivePlayer.CriticalRate);
        Assert.Equal(health, CampHeroes.Play.ActivePlayer.CurrentHp);
    }

    /// <summary>
    /// The place is taken before the first tap, so the second one hits the same spot even if the
    /// button has moved or been covered. No time runs after the second tap; a caller who needs it
    /// runs it.
    /// </summary>
    void DoubleClick(Component button)
    {
        Vector2 place = _driver.PlaceOf(button);
        _driver.Tap(place);
        _driver.Run(0.1f);
        _driver.Tap(place);
    }

    /// <summary>
    /// Chooses the Mage first, since the wardrobe shows the looks of the chosen hero, and leaves
    /// her chosen. The position in the list is the index of the look: pressing the second entry
    /// selects skin 1.
    /// </summary>
    List<SkinSlotEntry> LooksOfMage()
    {
        List<SkinSlotEntry> looks = [];
        _camp.Choose(PlayerType.Mage);
        Screen.wardrobe.skinSlots.Object.GetAllInChildren(looks);
        return looks;
    }

    /// <summary>
    /// Works on the hero whose page is open and confirms at once, so each call saves one friend.
    /// The friend must already be won, and the slot is the seat number, 0 or 1.
    /// </summary>
    void Befriend(int slot, PlayerType friend)
    {
        _camp.Press(Screen.friends.seats[slot].button);
        _camp.Choose(friend);
        _camp.Press(Screen.friends.supportSelectionConfirmButton);
    }
}
