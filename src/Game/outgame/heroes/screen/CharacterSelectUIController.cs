using Audio.SFX;
using Engine;

/// <summary>
/// The screen on which the player chooses his hero. The selected one stands in the light, and the others, also those
/// that he hasn't won yet, are cards in a list. Whatever can be done with a hero has a part of its own; they share the
/// <see cref="HeroSelection"/>.
/// </summary>
public sealed class CharacterSelectUIController : Component
{
    const float ReadSeconds = 0.3f;

    public required HeroSelection selection;
    public required HeroStage stage;
    public required HeroViews views;
    public required HeroTraining training;
    public required HeroWardrobe wardrobe;
    public required HeroFriends friends;
    public required HeroDetails details;
    public required Box slotContainer;
    public required Template slotTemplate;
    public required Text ownedSlotCountText,
        playText;

    /// <summary>A picture of how the hero fights.</summary>
    public required Image weapon;
    public required Button confirmButton,
        experienceButton,
        illustrationIconButton;
    public required CharacterIllustPopup characterIllustPopup;

    readonly List<CharacterSelectSlot> _slots = [];
    bool _isEnteringPractice;

    /// <summary>Raised when the player has chosen the hero that he plays.</summary>
    public event Action<PlayerType>? OnSelectionChanged;

    /// <summary>The cards of the heroes, in the order of the list.</summary>
    public IReadOnlyList<CharacterSelectSlot> Slots => _slots;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    public bool IsUnlocked(PlayerType hero) => selection.IsUnlocked(hero);

    public void Open(PlayerType initialSelection)
    {
        _isEnteringPractice = false;
        training.ascendResultUI.Close();
        characterIllustPopup.Close();
        selection.Choose(HeroRecords.IsHero(initialSelection) ? initialSelection : selection.Type);
        friends.End();
        details.SetTab(InfoTab.Skill);
        views.Show(HeroView.Heroes, animate: false);
        // Only once the popup is open, since nothing may hold that up.
        if (!selection.IsPicking)
            After(ReadSeconds, () => ReadHeroes().Watch("reading the heroes"));
    }

    /// <summary>Puts a hero into the light, whether he is won or not.</summary>
    public void Select(PlayerType type)
    {
        if (!HeroRecords.IsHero(type))
            return;
        selection.Choose(type);
        details.ShowNext(type);
        Sfx.PlayUI(SfxId.UI_CharacterSelect);
    }

    public void RefreshView() => selection.Refresh();

    /// <param name="onConfirmed">Called once, while the popup around it closes.</param>
    public void BeginBorderBlockadeSelection(
        PlayerType initialSelection,
        int initialSkinIndex,
        Action<PlayerType, int> onConfirmed
    )
    {
        selection.Picked = onConfirmed;
        Open(HeroRecords.Clamp(initialSelection));
        if (initialSkinIndex < selection.Hero.GetSkinCount() && HeroSelection.IsOwned(selection.Type, initialSkinIndex))
            selection.Look(initialSkinIndex);
    }

    public void EndBorderBlockadeSelection() => selection.Picked = null;

    /// <summary>Wins the hero whom a lesson gives, as the player's own press would.</summary>
    public async Task<bool> TryUnlockSelectedCharacterForTutorialAsync(PlayerType expectedType)
    {
        if (selection.Type != expectedType)
            Select(expectedType);
        bool wasUnlocked = IsUnlocked(expectedType);
        await training.UnLockBTN.Press();
        return !wasUnlocked && IsUnlocked(expectedType);
    }

    protected override void Created()
    {
        foreach (PlayerData hero in Heroes.players)
        {
            CharacterSelectSlot slot = slotTemplate.Copy(slotContainer.Object).Need<CharacterSelectSlot>();
            slot.Begin(hero.playerType, Choose);
            _slots.Add(slot);
        }
        confirmButton.Clicked += Confirm;
        experienceButton.Clicked += TryOut;
        illustrationIconButton.Clicked += ShowIllustration;
    }

    protected override void Enabled() => selection.Changed += Show;

    protected override void Disabled() => selection.Changed -= Show;

    void Show()
    {
        ShowCards();
        ShowHero();
        wardrobe.Show();
        training.Show();
        friends.Show();
        bool isWon = IsUnlocked(selection.Type);
        confirmButton.isPressable = isWon && HeroSelection.IsOwned(selection.Type, selection.Skin);
        // Of the gold buttons, only one is seen at a time.
        confirmButton.Object.IsOn = isWon && selection.Offer is null || selection.IsPicking;
        experienceButton.Object.IsOn = !selection.IsPicking && Save.IsHeroPickUpTutorialDone;
        experienceButton.isPressable = !_isEnteringPractice;
    }

    void ShowHero()
    {
        PlayerData hero = selection.Hero;
        bool isWon = IsUnlocked(selection.Type);
        int level = HeroSelection.LevelOf(selection.Type);
        var entry = new CharacterInfoEntry(hero);
        stage.Show(hero, selection.Skin, isWon, level);
        stage.ShowName(entry, level);
        details.Show(selection.Type);
        // This text says why the hero can't be chosen.
        if (selection.IsPicking && !isWon)
            playText.Show("shop.heroes_info");
        else
            HeroWords.Show(playText, entry.PlayDescription, isLit: false);
        weapon.picture = hero.fragmentIcon;
        illustrationIconButton.Object.IsOn = hero.GetDisplayIllustration() is not null;
    }

    /// <summary>Marks the hero in the light, or the friend who is being chosen for him.</summary>
    void ShowCards()
    {
        SortSlots();
        PlayerType? meant = friends.IsChoosing ? friends.Candidate : selection.Type;
        foreach (CharacterSelectSlot slot in _slots)
        {
            ShowSlot(slot);
            slot.SetSelected(slot.playerType == meant);
            slot.SetCurrent(slot.playerType == GameManager.Instance.currentPlayerType && !selection.IsPicking);
            slot.SetAvailable(!friends.IsChoosing || slot.playerType != selection.Type && IsUnlocked(slot.playerType));
        }
        ownedSlotCountText.Show("heroes.count", _slots.Count(slot => IsUnlocked(slot.playerType)), _slots.Count);
    }

    void Choose(PlayerType hero)
    {
        if (friends.IsChoosing)
            friends.Preview(hero);
        else
            Select(hero);
    }

    void ShowSlot(CharacterSelectSlot slot)
    {
        PlayerType type = slot.playerType;
        slot.Show(
            Heroes.GetPlayerByType(type)!, // The cards are made of these records.
            HeroSelection.KeptSkin(type),
            IsUnlocked(type),
            HeroSelection.LevelOf(type),
            training.OwnedFragments(type),
            Heroes.GetUnlockFragmentCost(type),
            training.CanGrow(type)
        );
    }

    /// <summary>Won heroes come first, and among them those with more stars.</summary>
    void SortSlots()
    {
        _slots.Sort(
            (one, other) =>
            {
                int order = IsUnlocked(other.playerType).CompareTo(IsUnlocked(one.playerType));
                if (order == 0)
                    order = Stars(other).CompareTo(Stars(one));
                return order != 0 ? order : one.playerType.CompareTo(other.playerType);
            }
        );
        for (int i = 0; i < _slots.Count; i++)
            _slots[i].Object.Place = i;

        static int Stars(CharacterSelectSlot slot) => Heroes.GetStarGrade(slot.playerType);
    }

    async Task ReadHeroes()
    {
        if (CheatManager.HasLocalCharacterCheatOverride)
        {
            Log.Info("[CharacterSelectUI] authority sync skipped because local character cheat override is active.");
            return;
        }
        if (await HeroAnswers.Read(forceRefresh: true) && IsActive)
            selection.Refresh();
    }

    void Confirm()
    {
        PopupUI popup = Object.Need<PopupUI>();
        if (selection.Picked is { } picked)
        {
            popup.Close();
            picked(selection.Type, selection.Skin);
            return;
        }
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.HeroChange, 1);
        popup.Close();
        OnSelectionChanged?.Invoke(selection.Type);
    }

    /// <summary>The player can also practise with a hero or a look that he hasn't won.</summary>
    void TryOut()
    {
        GameManager game = GameManager.Instance;
        game.RequestEnterCharacterPractice(
            selection.Type,
            CharacterPracticeReturnTarget.CharacterSelect,
            pickupBanner: null,
            selection.Skin
        );
        _isEnteringPractice = game.onTransition;
        experienceButton.isPressable = !_isEnteringPractice;
    }

    void ShowIllustration() => characterIllustPopup.Show(selection.Hero, selection.Skin);
}
