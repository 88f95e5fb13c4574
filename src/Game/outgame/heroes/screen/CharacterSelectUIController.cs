using Audio.SFX;
using Engine;

/// <summary>
/// The screen on which the player chooses his hero. The selected one stands in the light, and the others, also those
/// that he hasn't won yet, are cards in a list. <see cref="HeroTraining"/> and <see cref="HeroWardrobe"/> read the
/// <see cref="Selection"/> here. After a change they call <see cref="ShowSelection"/>, or <see cref="RefreshView"/> if
/// the list changes as well.
/// </summary>
public sealed class CharacterSelectUIController : Component
{
    const float ReadSeconds = 0.3f;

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
    bool _isStale,
        _isEnteringPractice;
    Action<PlayerType, int>? _picked;

    /// <summary>Raised when the player has chosen the hero that he plays.</summary>
    public event Action<PlayerType>? OnSelectionChanged;

    /// <summary>The hero in the light; Total until the screen is first opened.</summary>
    public PlayerType Selection { get; private set; } = PlayerType.Total;

    /// <summary>Whether another screen asks for a hero. Then the choice isn't saved.</summary>
    public bool IsPicking => _picked is not null;

    /// <summary>The cards of the heroes, in the order of the list.</summary>
    public IReadOnlyList<CharacterSelectSlot> Slots => _slots;

    /// <summary>The record of the <see cref="Selection"/>, which is always a hero while the screen is open.</summary>
    public PlayerData Hero => Heroes.GetPlayerByType(Selection)!; // Each hero has a record.

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    public bool IsUnlocked(PlayerType hero) =>
        Save.GetCharacterProgress(hero).isUnlocked || training.HasLessonWon(hero);

    public static int LevelOf(PlayerType hero) => HeroRecords.BreakthroughOf(Save.Server, hero);

    public void Open(PlayerType initialSelection)
    {
        _isEnteringPractice = false;
        training.ascendResultUI.Close();
        characterIllustPopup.Close();
        if (HeroRecords.IsHero(initialSelection))
            Selection = initialSelection;
        friends.End();
        details.SetTab(InfoTab.Skill);
        wardrobe.Begin(Selection);
        training.Begin();
        views.Show(HeroView.Heroes, animate: false);
        RefreshView();
        // Only once the popup is open, since nothing may hold that up.
        if (!IsPicking)
            After(ReadSeconds, () => ReadHeroes().Watch("reading the heroes"));
    }

    /// <summary>Puts a hero into the light, whether he is won or not. The list keeps its order.</summary>
    public void Select(PlayerType type)
    {
        if (!HeroRecords.IsHero(type))
            return;
        Selection = type;
        wardrobe.Begin(type);
        training.Begin();
        details.ShowNext(type);
        Sfx.PlayUI(SfxId.UI_CharacterSelect);
        ShowSelection();
    }

    /// <summary>Shows everything anew, for example after an answer of the server.</summary>
    public void RefreshView()
    {
        _isStale = false;
        wardrobe.Settle();
        SortSlots();
        foreach (CharacterSelectSlot slot in _slots)
            ShowSlot(slot);
        ownedSlotCountText.Show("heroes.count", _slots.Count(slot => IsUnlocked(slot.playerType)), _slots.Count);
        details.Show(Selection);
        ShowSelection();
    }

    /// <param name="onConfirmed">Called once, while the popup around it closes.</param>
    public void BeginBorderBlockadeSelection(
        PlayerType initialSelection,
        int initialSkinIndex,
        Action<PlayerType, int> onConfirmed
    )
    {
        _picked = onConfirmed;
        Open(HeroRecords.Clamp(initialSelection));
        wardrobe.Look(initialSkinIndex);
        ShowSelection();
    }

    public void EndBorderBlockadeSelection() => _picked = null;

    /// <summary>Wins the hero whom a lesson gives, as the player's own press would.</summary>
    public async Task<bool> TryUnlockSelectedCharacterForTutorialAsync(PlayerType expectedType)
    {
        if (Selection != expectedType)
            Select(expectedType);
        bool wasUnlocked = IsUnlocked(expectedType);
        await training.UnLockBTN.Press();
        return !wasUnlocked && IsUnlocked(expectedType);
    }

    /// <summary>Marks the hero in the light in the list, or the friend who is being chosen for him.</summary>
    public void Highlight()
    {
        PlayerType? meant = friends.IsChoosing ? friends.Candidate : Selection;
        foreach (CharacterSelectSlot slot in _slots)
        {
            slot.SetSelected(slot.playerType == meant);
            slot.SetAvailable(!friends.IsChoosing || slot.playerType != Selection && IsUnlocked(slot.playerType));
        }
    }

    /// <summary>Shows all about the selection, but leaves the list as it is.</summary>
    public void ShowSelection()
    {
        bool isWon = IsUnlocked(Selection);
        var entry = new CharacterInfoEntry(Hero);
        stage.Show(Hero, wardrobe.Skin, isWon, LevelOf(Selection));
        stage.ShowName(entry, LevelOf(Selection));
        // This text says why the hero can't be chosen.
        if (IsPicking && !isWon)
            playText.Show("shop.heroes_info");
        else
            HeroWords.Show(playText, entry.PlayDescription, isLit: false);
        weapon.picture = Hero.fragmentIcon;
        Highlight();
        wardrobe.Refresh();
        training.Refresh();
        friends.Refresh();
        confirmButton.isPressable = isWon && wardrobe.IsOwned(Selection, wardrobe.Skin);
        // Of the gold buttons, only one is seen at a time.
        confirmButton.Object.IsOn = isWon && !wardrobe.IsOffering || IsPicking;
        experienceButton.Object.IsOn = !IsPicking && Save.IsHeroPickUpTutorialDone;
        experienceButton.isPressable = !_isEnteringPractice;
        illustrationIconButton.Object.IsOn = Hero.GetDisplayIllustration() is not null;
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
        stage.LampTapped += training.ShowLamp;
    }

    protected override void Enabled() => ItemManager.Instance.OnItemCountChanged += Hear;

    protected override void Disabled() => ItemManager.Instance.OnItemCountChanged -= Hear;

    /// <summary>Refreshes once a step, since an answer of the server changes many counts at once.</summary>
    protected override void LateUpdate()
    {
        if (_isStale)
            RefreshView();
    }

    void Hear(ItemIDType item, int count)
    {
        if (item == ItemIDType.SkinTicket)
            wardrobe.Refresh();
        else if (HeroSnapshot.IsFragment(item))
            _isStale = true;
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
            wardrobe.KeptSkin(type),
            IsUnlocked(type),
            LevelOf(type),
            training.OwnedFragments(type),
            Heroes.GetUnlockFragmentCost(type),
            training.CanUnlock(type) || training.CanBreakthrough(type)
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
            RefreshView();
    }

    void Confirm()
    {
        PopupUI popup = Object.Need<PopupUI>();
        if (_picked is { } picked)
        {
            popup.Close();
            picked(Selection, wardrobe.Skin);
            return;
        }
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.HeroChange, 1);
        popup.Close();
        OnSelectionChanged?.Invoke(Selection);
    }

    /// <summary>The player can also practise with a hero or a look that he hasn't won.</summary>
    void TryOut()
    {
        GameManager game = GameManager.Instance;
        game.RequestEnterCharacterPractice(
            Selection,
            CharacterPracticeReturnTarget.CharacterSelect,
            pickupBanner: null,
            wardrobe.Skin
        );
        _isEnteringPractice = game.onTransition;
        experienceButton.isPressable = !_isEnteringPractice;
    }

    void ShowIllustration() => characterIllustPopup.Show(Hero, wardrobe.Skin);
}
