/*
 * Plays through the profile popups as a player would: writing names, paying for them, choosing
 * heads and frames, and losing the server on the way. The constructor signs in and counts the
 * gems, and each test then opens popups through the driver, types or clicks, and lets game time
 * run before it looks. Outcomes are read from the popups, from the service's current profile and
 * from the purse. Tests with trouble set the driver's server to be cut, slow or refusing, so the
 * order of these switches and the seconds run between them decide what is tested.
 */
using Engine;
using Xunit;

/// <summary>Name, head and frame as a player changes them.</summary>
public sealed class ProfileScreenTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly int _gemsAtFirst;

    public ProfileScreenTests()
    {
        _driver.SignIn();
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
        // Counted only after the balances were synced, because the tests express every payment as
        // a difference from this number.
        _gemsAtFirst = Gems;
        // While nothing is sold, everybody has the membership without advertisements.
        _driver.Manager<ShopManager>().ApplyMembershipCache(long.MaxValue, null, null, null);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Read from the service at each use, so an assertion sees the profile as it is after the
    /// latest change. Throws if none is known, which is clearer than a failed comparison with null.
    /// </summary>
    static ProfileMineDto Mine =>
        UserProfileService.Instance.Current ?? throw new InvalidOperationException("Nobody knows him yet.");

    static int NamePrice => UserCurrencyManager.Rules.displayNamePrice;
    int Gems => _driver.Find<UserCurrencyManager>().StarGem;

    [Fact]
    public void The_first_name_is_free()
    {
        UserProfilePopupUI profile = _driver.OpenPopup<UserProfilePopupUI>();
        Assert.Equal(
            ("모험가", "frames/large/wood"),
            (profile.displayNameText.Value, profile.portrait.profileImageView.frameImage.picture?.Name)
        );
        // Asked once before and once after the first name, because the same popup has to switch
        // from the free label to a button that carries the price.
        Assert.Equal((true, "변경"), ShownPrice());
        Assert.Equal("", Write("Имя"));
        Assert.Equal(("Имя", "Имя", _gemsAtFirst), (Mine.displayName, profile.displayNameText.Value, Gems));
        Assert.Equal((false, $"<sprite=icons/gem> {NamePrice}"), ShownPrice());
        // The name just taken is written again. It gets a hint and not the question about gems,
        // although a second name would cost.
        Assert.Equal("profile_name_same_as_current", Write("Имя"));

        // What the popup says of the price before anything is written.
        (bool IsFree, string Button) ShownPrice()
        {
            NameEditSubPopup popup = _driver.OpenPopup<NameEditSubPopup>();
            return (popup.freeText.Object.IsActive, popup.confirmButton.Object.GetInChildren<Text>().Value);
        }
    }

    [Fact]
    public void Each_later_name_asks_before_it_costs()
    {
        UserProfilePopupUI profile = _driver.OpenPopup<UserProfilePopupUI>();
        Write("Имя");
        // The free name is used up, so this one only opens the question. Nothing is paid until
        // that is confirmed.
        Write("名前");
        NameEditSubPopup edit = Popups.Get<NameEditSubPopup>();
        NameEditConfirmPopup question = Popups.Get<NameEditConfirmPopup>();
        Assert.Equal(
            (true, "名前", $"{NamePrice}"),
            (question.IsOpen, question.nameText.Value, question.costAmountText.Value)
        );
        // Cancelling closes only the question. The edit popup keeps what was typed, so the next
        // press on its button asks about the same name without typing it again.
        _driver.Click(question.cancelButton);
        _driver.Run(0.6f);
        Assert.Equal(("Имя", _gemsAtFirst, true), (Mine.displayName, Gems, edit.IsOpen));
        _driver.Click(edit.confirmButton);
        _driver.Run(0.6f);
        _driver.Click(question.confirmButton);
        _driver.Run(1);
        Assert.Equal(("名前", _gemsAtFirst - NamePrice), (profile.displayNameText.Value, Gems));
        // One confirmation closes both popups, the question and the edit popup beneath it.
        Assert.Equal((false, false), (question.IsOpen, edit.IsOpen));
        // The profile below takes taps again.
        _driver.Click(profile.closeButton);
        _driver.Run(0.6f);
        Assert.False(profile.IsOpen);
    }

    [Theory]
    [InlineData("", "profile_name_required", true)]
    [InlineData("a b", "profile_name_no_whitespace", false)]
    [InlineData("λ", "profile_name_invalid_chars_extended", false)]
    [InlineData("BullShit", "", true)]
    public void A_bad_name_is_told_before_anybody_is_asked(string name, string hint, bool canBePressed)
    {
        _driver.OpenPopup<UserProfilePopupUI>();
        // A name that got as far as the server would now end in "profile_name_update_failed", so
        // the expected hints can only come from the game's own checks. The profile is opened
        // before the cut.
        _driver.Server.IsCut = true;
        NameEditSubPopup popup = _driver.OpenPopup<NameEditSubPopup>();
        _driver.Type(name);
        // Two kinds of bad name: "a b" and "λ" already block the button while typing, whereas the
        // empty name and "BullShit" leave it pressable and are stopped by the press.
        Assert.Equal(canBePressed, popup.confirmButton.isPressable);
        if (canBePressed)
            Press(popup);
        // An empty hint in the data stands for the usual text about the name's limits, which is
        // what "BullShit" still shows after the press.
        Assert.Equal(
            hint.Length > 0 ? Game.Of<Texts>().Get(hint) : Game.Of<Texts>().Get("UI_NameInput_Limit"),
            popup.hintText.Value
        );
        Assert.Equal((true, false), (popup.IsOpen, Mine.displayNameChangeCount > 0));
    }

    /// <summary>
    /// The field takes all presses as soon as the popup opens, and a game pad writes nothing into it.
    /// </summary>
    [Fact]
    public void Whoever_has_only_a_game_pad_comes_back_from_writing()
    {
        foreach (Key key in (Key[])[Key.ControllerEast, Key.ControllerSouth, Key.ControllerDown])
        {
            NameEditSubPopup popup = _driver.OpenPopup<NameEditSubPopup>();
            _driver.Press(key);
            // The first key, whichever of the three it is, only ends the writing and leaves the
            // popup open. It takes a second press, of ControllerEast, to close it.
            Assert.Equal((false, true), (popup.nicknameInput.IsBeingWritten, popup.IsOpen));
            _driver.Press(Key.ControllerEast);
            _driver.Run(0.5f);
            Assert.False(popup.IsOpen);
        }
    }

    [Fact]
    public void Whoever_reads_the_terms_without_a_browser_comes_back_to_his_card()
    {
        ((TestDesktop)Game.Of<IDesktop>()).HasBrowser = false;
        UserProfilePopupUI profile = _driver.OpenPopup<UserProfilePopupUI>();
        _driver.Click(profile.termsLinkButton);
        _driver.Run(0.1f);
        Assert.True(profile.termsPage.IsActive);
        _driver.Press(Key.Escape);
        _driver.Run(0.5f);
        // Escape closes the innermost page first: the terms go and the profile beneath stays open.
        Assert.Equal((false, true), (profile.termsPage.IsActive, profile.IsOpen));
    }

    /// <summary>Until the server has told the player's name, nobody knows whether another one is free.</summary>
    [Fact]
    public void A_failure_is_told_only_to_the_popup_in_which_the_name_was_written()
    {
        (_driver.Server.DelaySeconds, _driver.Server.IsRefusing) = (2, true);
        // A tenth of a second is far less than the server's delay of two, so the popup is closed
        // while its request is still under way.
        Write("Arin", wait: 0.1f);
        Close<NameEditSubPopup>();
        NameEditSubPopup anew = _driver.OpenPopup<NameEditSubPopup>();
        // Outlasts the delay, so the refusal has arrived by the time the new popup's hint is read.
        // Checked earlier, the test would pass without proving anything.
        _driver.Run(5);
        Assert.NotEqual(Game.Of<Texts>().Get("profile_name_update_failed"), anew.hintText.Value);
    }

    [Fact]
    public void A_name_that_could_not_be_sent_is_sent_with_the_next_press()
    {
        _driver.Server.IsCut = true;
        Assert.Equal("profile_name_update_failed", Write("Arin"));
        _driver.Server.IsCut = false;
        // The name isn't typed again: the popup must have kept "Arin" after the failure for this
        // press to send it.
        Press(Popups.Get<NameEditSubPopup>());
        Assert.Equal("Arin", Mine.displayName);
    }

    [Fact]
    public void Gems_that_are_not_counted_yet_pay_for_a_name()
    {
        // Uses up the free name, so that the next one costs gems. The tests below begin the same
        // way.
        Write("Arin");
        _driver.ForgetBalances();
        // Leaves a saved count one gem short of the price while the real balances are forgotten.
        // If that count decided, "Bo" would be turned down; the purchase goes through because the
        // purse is counted first.
        _driver.Find<SaveLoadDataManager>().Server.starGem = NamePrice - 1;
        Write("Bo");
        _driver.Click(Popups.Get<NameEditConfirmPopup>().confirmButton);
        _driver.Run(1);
        Assert.Equal(("Bo", _gemsAtFirst - NamePrice), (Mine.displayName, Gems));
    }

    /// <summary>He may have enough, so he doesn't read that he has too few.</summary>
    [Fact]
    public void While_his_gems_cannot_be_counted_he_is_asked_to_try_again_later()
    {
        Write("Arin");
        _driver.ForgetBalances();
        _driver.Find<SaveLoadDataManager>().Server.starGem = NamePrice - 1;
        // Only the call for the balances fails. The rest of the server still answers, so the hint
        // at the end comes from the gems that couldn't be counted.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
        };
        // The hint is read when the wait is over, and twelve seconds give the failure time to
        // show.
        Assert.Equal("profile_name_update_failed", Write("Bo", wait: 12));
    }

    [Fact]
    public void A_name_whose_answer_was_lost_is_paid_once()
    {
        Write("Arin");
        Write("Bo");
        // Set after the question is open, so that the lost answer hits the paid request and not an
        // earlier one.
        _driver.Server.Troubled = ["profileUpdateDisplayName"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(Popups.Get<NameEditConfirmPopup>().confirmButton);
        // The edit popup closes when the name is settled. How long that takes after a lost answer
        // isn't fixed, so the test waits for the closing and not for a set time.
        _driver.StepUntil(static () => !Popups.Get<NameEditSubPopup>().IsOpen, maxSeconds: 30);
        Assert.Equal(("Bo", _gemsAtFirst - NamePrice), (Mine.displayName, Gems));
    }

    [Fact]
    public void A_name_that_reaches_the_server_twice_is_paid_once()
    {
        Write("Arin");
        _driver.Server.Troubled = ["profileUpdateDisplayName"];
        // The doubled request can only be the paid one: "Arin" was sent before this, and writing
        // "Bo" stops at the question.
        _driver.Server.IsDouble = true;
        Write("Bo");
        _driver.Click(Popups.Get<NameEditConfirmPopup>().confirmButton);
        _driver.Run(1);
        Assert.Equal(("Bo", _gemsAtFirst - NamePrice), (Mine.displayName, Gems));
    }

    [Fact]
    public void Whoever_leaves_while_the_server_thinks_gets_what_he_has_paid()
    {
        Write("Arin");
        _driver.Server.DelaySeconds = 2;
        // The wait of three seconds outlasts the delay of two, so the question is open when it is
        // confirmed below.
        Write("Bo", wait: 3);
        _driver.Click(Popups.Get<NameEditConfirmPopup>().confirmButton);
        _driver.Run(0.5f);
        // Half a second after confirming, the answer is still about a second and a half away.
        // Closing all popups now must not drop the request or its result, which the run of five
        // seconds lets arrive.
        UIManager.Instance.ForceCloseAll();
        _driver.Run(5);
        Assert.Equal(("Bo", _gemsAtFirst - NamePrice), (Mine.displayName, Gems));
    }

    [Fact]
    public void A_head_is_worn_at_once_unless_it_is_locked()
    {
        ProfileCustomSubPopup looks = OpenLooks();
        // The Warrior's other look isn't the player's, the Mage is.
        Choose(looks, 1);
        // A locked look is explained in the box but not worn, so the avatar id stays that of the
        // Warrior's first look.
        Assert.Equal(("character_Warrior_0", false), (Mine.avatarId, looks.subscriptionBox.Object.IsOn));
        Choose(looks, 2);
        Assert.Equal(
            ("character_Mage_0", "heroes/portraits/large/mage"),
            (Mine.avatarId, looks.previewView.profileImageView.avatarImage.picture?.Name)
        );
    }

    [Fact]
    public void A_locked_frame_says_how_it_is_won_and_a_refused_one_isnt_worn()
    {
        ProfileCustomSubPopup looks = OpenLooks();
        ShowFrames(looks);
        Choose(looks, 2);
        Assert.Equal(
            ("default", true, Game.Of<Texts>().Get("UI_Frame_Transcend_Condition")),
            (Mine.frameId, looks.subscriptionBox.Object.IsOn, looks.subscriptionText.Value)
        );
        // From here even a frame that isn't locked is refused. The preview has to return to the
        // wooden frame, and the box that explained the lock now tells of the failure.
        _driver.Server.IsRefusing = true;
        Choose(looks, 1);
        Assert.Equal(
            ("default", Game.Of<Texts>().Get("profile_avatar_update_failed"), "frames/large/wood"),
            (Mine.frameId, looks.subscriptionText.Value, looks.previewView.profileImageView.frameImage.picture?.Name)
        );
    }

    [Fact]
    public void Whoever_leaves_at_once_keeps_the_look_that_he_has_chosen()
    {
        ProfileCustomSubPopup looks = OpenLooks();
        Choose(looks, 2);
        ShowFrames(looks);
        _driver.Server.DelaySeconds = 1;
        // Clicked directly, because Choose would let half a second pass between the choice and the
        // leaving.
        _driver.Click(_driver.RowOf<ProfileLookSlot>(looks.slots, 1));
        _driver.Click(looks.confirmButton);
        _driver.Run(0.3f);
        // The popup waits for the answer, which takes one second, and closes only after it has
        // come.
        Assert.True(looks.IsOpen);
        _driver.Run(2);
        // The head was saved earlier and only the frame was still under way, so both are checked:
        // sending one must not lose the other.
        Assert.Equal(("character_Mage_0", "frame_premium", false), (Mine.avatarId, Mine.frameId, looks.IsOpen));
    }

    [Fact]
    public void Whoever_leaves_at_once_is_told_that_his_look_was_refused()
    {
        ProfileCustomSubPopup looks = OpenLooks();
        (_driver.Server.DelaySeconds, _driver.Server.IsRefusing) = (1, true);
        _driver.Click(_driver.RowOf<ProfileLookSlot>(looks.slots, 2));
        _driver.Click(looks.confirmButton);
        _driver.Run(2);
        // The popup closes even though the look was refused. Its own text is gone then, so the
        // failure has to appear as a message outside it.
        Assert.Equal((false, Game.Of<Texts>().Get("profile_avatar_update_failed")), (looks.IsOpen, _driver.Message));
    }

    [Fact]
    public void Until_the_server_answers_he_chooses_from_the_look_that_is_known()
    {
        _driver.Ask(static ct => UserProfileService.Instance.UpdateAvatarAsync("character_Mage_0", null, ct));
        // Order matters here: the Mage is saved first, then the cache is emptied and the server
        // cut. The preview can only use what outlives the clearing.
        UserProfileService.ClearAccountScopedCache();
        _driver.Server.IsCut = true;
        Assert.Equal(
            "heroes/portraits/large/mage",
            _driver.OpenPopup<ProfileCustomSubPopup>().previewView.profileImageView.avatarImage.picture?.Name
        );
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_could_not_be_loaded_comes_with_the_next_try_or_by_itself(bool triesAgain)
    {
        _driver.Server.IsCut = true;
        UserProfilePopupUI profile = _driver.OpenPopup<UserProfilePopupUI>();
        _driver.StepUntil(() => profile.faces.Shown == ListFace.Offline, maxSeconds: 30);
        // With nothing loaded, the card is hidden and the name left empty, so no placeholder
        // passes for the player's own.
        Assert.Equal((false, ""), (profile.card.Object.IsActive, profile.displayNameText.Value));
        _driver.Server.IsCut = false;
        // Two ways back: the player taps retry, or a read made elsewhere through the service
        // succeeds and the open popup takes it over without a tap.
        if (triesAgain)
            _driver.Click(profile.faces.retry);
        else
            Assert.NotNull(_driver.Ask(static _ => UserProfileService.Instance.TryGetMineAsync()));
        _driver.Run(1);
        Assert.Equal((true, "모험가"), (profile.card.Object.IsActive, profile.displayNameText.Value));
    }

    [Fact]
    public void The_camp_learns_his_name_however_late()
    {
        Write("José");
        Close<NameEditSubPopup>();
        UserProfileService.ClearAccountScopedCache();
        // As on a machine where he has never played.
        Game.Of<KeyValueStore>().Delete("profile_known");
        _driver.Server.IsCut = true;
        _driver.Open<FixedCanvasManager>().ForceCampPanelVisible();
        UserProfileCampButtonBinder camp = _driver.Find<UserProfileCampButtonBinder>();
        _driver.Run(3);
        // The same name that a new profile shows stands here until the server can be asked.
        Assert.Equal("모험가", camp.summaryDisplayNameText.Value);
        _driver.Server.IsCut = false;
        // Nothing is tapped or called once the line is back, so the camp has to ask again by
        // itself.
        _driver.StepUntil(() => camp.summaryDisplayNameText.Value == "José", maxSeconds: 60);
        _driver.Click(camp.rootClickButton);
        _driver.Run(0.6f);
        Assert.IsType<UserProfilePopupUI>(UIManager.Instance.CurrentOpenPopup);
    }

    void Close<T>()
        where T : PopupUI
    {
        Popups.Get<T>().Close();
        _driver.Run(0.6f);
    }

    /// <returns>The key of the text that says what is wrong with the name. Empty if nothing is.</returns>
    string Write(string name, float wait = 1)
    {
        NameEditSubPopup popup = _driver.OpenPopup<NameEditSubPopup>();
        _driver.Type(name);
        Press(popup, wait);
        // Empty also comes back when the popup stays open with a hint other than these two, for
        // example while the question about the price waits. Callers that need to know whether the
        // name was taken must check the profile too.
        return !popup.IsOpen
            ? ""
            : Array.Find(["profile_name_same_as_current", "profile_name_update_failed"], key =>
                Game.Of<Texts>().Get(key) == popup.hintText.Value
            ) ?? "";
    }

    void Press(NameEditSubPopup popup, float wait = 1)
    {
        _driver.Click(popup.confirmButton);
        _driver.Run(wait);
    }

    /// <summary>Opens the heads and frames by way of the profile. The heads are shown first.</summary>
    ProfileCustomSubPopup OpenLooks()
    {
        _driver.OpenPopup<UserProfilePopupUI>();
        return _driver.OpenPopup<ProfileCustomSubPopup>();
    }

    void ShowFrames(ProfileCustomSubPopup looks)
    {
        // The second tab holds the frames. Afterwards the slots are frames, so option numbers mean
        // something else than before.
        _driver.Click(looks.tabs.All[1]);
        _driver.Run(0.3f);
    }

    /// <summary>
    /// The option counts within the tab that is shown: 2 is the Mage among the heads, but a locked
    /// frame among the frames. The half second lets a server without delay answer.
    /// </summary>
    void Choose(ProfileCustomSubPopup looks, int option)
    {
        _driver.Click(_driver.RowOf<ProfileLookSlot>(looks.slots, option));
        _driver.Run(0.5f);
    }
}
