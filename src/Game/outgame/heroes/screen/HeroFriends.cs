using Audio.SFX;
using Engine;

/// <summary>
/// Two friends lend the hero the skills that they do best. The player tries out whom to take for each place, and only
/// his confirmation is saved.
/// </summary>
public sealed class HeroFriends : Component
{
    /// <summary>The text for each place that isn't open yet.</summary>
    static readonly IReadOnlyList<string> _locked = ["UI_Support_PassiveUnlock_Info", "UI_Support_ActiveUnlock_Info"];

    public required HeroSelection selection;
    public required HeroViews views;
    public required SupportSeat[] seats;

    /// <summary>Tell what each friend lends, while one is being chosen.</summary>
    public required Text[] skillTexts;
    public required Button supportSelectionConfirmButton,
        supportSelectionCancelButton;

    readonly PlayerType?[] _kept = new PlayerType?[HeroSupports.Slots],
        _planned = new PlayerType?[HeroSupports.Slots];

    /// <summary>The place for which a friend is being chosen.</summary>
    int? _slot;

    public bool IsChoosing => _slot is not null;
    public PlayerType? Candidate => _slot is { } slot ? _planned[slot] : null;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Shows the friends of the hero in the light. What the player is planning stays.</summary>
    public void Show()
    {
        for (int slot = 0; slot < seats.Length; slot++)
        {
            _kept[slot] = Save.Supports.Of(selection.Type, slot);
            if (!IsChoosing)
                _planned[slot] = _kept[slot];
        }
        int level = HeroSelection.LevelOf(selection.Type);
        for (int slot = 0; slot < seats.Length; slot++)
        {
            int opensAt = SupportPassiveManager.GetSlotUnlockBreakthroughLevel(slot);
            seats[slot].Show(_planned[slot], level < opensAt ? opensAt : null, slot == _slot);
            if (level < opensAt)
                skillTexts[slot].Show(_locked[slot]);
            else
                ShowLent(skillTexts[slot], IsChoosing ? _planned[slot] : null);
        }
        // The places can only have the same friend while both are empty.
        supportSelectionConfirmButton.isPressable = _planned[0] != _planned[1];
    }

    /// <summary>
    /// Plans a friend for the place that was tapped, unless he has the other one. The cards of heroes who can't help
    /// are locked meanwhile.
    /// </summary>
    public void Preview(PlayerType friend)
    {
        if (_slot is not { } slot || _planned[1 - slot] == friend)
            return;
        Sfx.PlayUI(SfxId.UI_CharacterSelect);
        _planned[slot] = friend;
        selection.Refresh();
    }

    /// <summary>Ends the choice. What wasn't confirmed is forgotten.</summary>
    public void End()
    {
        if (!IsChoosing)
            return;
        _slot = null;
        views.Show(HeroView.About);
        selection.Refresh();
    }

    protected override void Created()
    {
        for (int i = 0; i < seats.Length; i++)
        {
            int slot = i;
            seats[i].button.Clicked += () => Choose(slot);
        }
        supportSelectionConfirmButton.Clicked += Confirm;
        supportSelectionCancelButton.Clicked += End;
        views.Left += End;
    }

    void Choose(int slot)
    {
        if (HeroSelection.LevelOf(selection.Type) < SupportPassiveManager.GetSlotUnlockBreakthroughLevel(slot))
        {
            SystemMessages.Refuse(_locked[slot], SystemMessages.ShortSeconds);
            return;
        }
        // A second tap sends the friend away.
        if (slot == _slot)
        {
            Save.Supports.Clear(selection.Type, slot, isSaved: true);
            SupportPassiveManager.Instance.RefreshActivePlayer();
            End();
            return;
        }
        _slot = slot;
        EarlyPresses.KeepFrom(seats[slot].button);
        views.Show(HeroView.Friends);
        selection.Refresh();
    }

    void Confirm()
    {
        HeroSupports supports = Save.Supports;
        // All places are cleared first, since a friend may only have moved to the other one.
        for (int slot = 0; slot < _planned.Length; slot++)
            if (_planned[slot] is not null && _planned[slot] != _kept[slot])
                supports.Clear(selection.Type, slot, isSaved: false);
        for (int slot = 0; slot < _planned.Length; slot++)
            if (_planned[slot] is { } friend)
                supports.Choose(selection.Type, slot, friend, isSaved: true);
        SupportPassiveManager.Instance.RefreshActivePlayer();
        End();
    }

    static void ShowLent(Text text, PlayerType? friend)
    {
        if (friend is not { } hero)
        {
            text.Show("heroes.ask_friend");
            return;
        }
        var entry = new CharacterInfoEntry(DataManager.Instance.PlayerDB.GetPlayerByType(hero)!); // Each has a record.
        int level = HeroSelection.LevelOf(hero);
        HeroWords.Show(
            text,
            entry.GetSupportPassiveDescription(level),
            format => Texts.Fill(format, entry.GetSupportPassiveValue(level)),
            isLit: false
        );
    }
}
