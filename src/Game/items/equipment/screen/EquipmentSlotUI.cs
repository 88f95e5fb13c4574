using Engine;

/// <summary>
/// The cell of a piece of equipment, wherever one is shown. It can also show a plain item, a picture, or the result of
/// a merge. Cells are reused for other pieces, so each setup sets everything that can be seen.
/// </summary>
public sealed class EquipmentSlotUI : Component
{
    const float RockDegrees = 9,
        RockSeconds = 0.7f,
        RockAfterSeconds = 0.35f,
        PopScale = 1.18f,
        PopSeconds = 0.15f;
    const float LeftOfMiddle = 74,
        StarStep = 19,
        StarsHigher = 14;

    /// <summary>How full the ring of a held cell must be to be seen, so that a mere tap doesn't show it.</summary>
    const float RingFrom = 0.2f;

    public required Button button;

    /// <summary>Frame and icon, which move together.</summary>
    public required Box thing;
    public required Image rarityImage,
        iconImage,
        well,
        silhouette,
        equipCategoryIconImage,
        longPressIndicator;
    public required Text countText,
        slotEnforceLevelText;
    public required SceneObject slotEnforceUpgradeAlert,
        highlightObject,
        pinObject,
        protectObject;

    /// <summary>The stars. As many are shown as the piece has tiers.</summary>
    public required SceneObject[] tierObj;

    /// <summary>The gleams of rare, unique and legendary pieces. At most one is shown.</summary>
    public required SceneObject fxTier4,
        fxTier5,
        fxTier6;
    public required MergeBurst mergeSuccessFxRoot;

    /// <summary>Fades the whole cell.</summary>
    public required Group canvasGroup;

    /// <summary>By rarity, from common on.</summary>
    public required Picture[] raritySprites;

    /// <summary>By <see cref="EquipmentType"/>.</summary>
    public required Picture[] equipCategorySprites;

    public float dimmedAlpha = 0.3f,
        mergeGuideAlpha = 0.5f;

    /// <summary>How long the cell is held until the details open.</summary>
    public float longPressDuration = 0.5f;

    /// <summary>The piece can be put on and taken off from the details.</summary>
    public bool showActionsOnInfoPopup = true;

    /// <summary>An item that is shown while the cell has nothing else.</summary>
    public int previewEquipmentItemId;

    /// <summary>Set for a place on the hero. While it is empty, it shows which kind of piece belongs there.</summary>
    public EquipmentType? place;

    /// <summary>For a cell on a panel, which has no well around it.</summary>
    public bool isBare;

    Action<EquipmentInstance?>? _onClickCallback;
    double? _heldSince;

    /// <summary>Whether the piece is only shown, and can't be put on.</summary>
    bool _isPreview;

    /// <summary>Whether the cell was set up, which may happen before it is first switched on.</summary>
    bool _isFilled;
    bool _previewEquipmentResolved,
        _isBadgeAllowed = true;

    public EquipmentInstance? Equipment { get; private set; }

    /// <summary>The first cell of the bag, where the frame of the keys begins; null when it can't be pressed.</summary>
    public static Button? FirstInReach(Rows bag) =>
        bag.Object.GetInChildren<EquipmentSlotUI>() is { button: { IsInReach: true } first } ? first : null;

    public void Setup(EquipmentInstance? equipment, Action<EquipmentInstance?>? onClickCallback) =>
        Bind(equipment, onClickCallback, isMergeContext: false, isPreview: false);

    /// <summary>Shows a piece that the player doesn't own, or not yet.</summary>
    public void SetupPreview(EquipmentInstance? equipment, bool isMergeContext) =>
        Bind(equipment, null, isMergeContext, isPreview: true);

    public void SetEmpty(bool allowClickWhenEmpty = false, Action<EquipmentInstance?>? onClickWhenEmpty = null)
    {
        Clear();
        _onClickCallback = onClickWhenEmpty;
        button.isPressable = allowClickWhenEmpty;
        if (place is not { } missing)
            return;
        silhouette.picture = equipCategorySprites[(int)missing];
        silhouette.Object.IsOn = true;
    }

    public void Setup(Item? item, ItemRarity rarity = ItemRarity.Common, int amount = 1)
    {
        ShowPicture(item?.itemIcon, rarity, tier: 0);
        ShowGleam(rarity, isMergeContext: false);
        countText.Value = AnimatedCurrencyDisplay.FormatCompactNumber(amount);
        countText.Object.IsOn = true;
    }

    public void SetStaticIcon(Picture? icon)
    {
        Clear();
        ShowIcon(icon);
        button.isPressable = true;
    }

    /// <summary>Shows the result of a merge or a summon.</summary>
    public void SetupResult(Picture? icon, ItemRarity rarity, int tier, bool isMergeContext)
    {
        ShowPicture(icon, rarity, tier);
        ShowGleam(rarity, isMergeContext);
    }

    /// <summary>Shows faintly which material is still missing.</summary>
    public void SetupMergeGuidePreview(Picture? icon, ItemRarity rarity, int tier, bool isMergeContext)
    {
        SetupResult(icon, rarity, tier, isMergeContext);
        canvasGroup.isLocked = true;
        canvasGroup.letsThrough = true;
        iconImage.tint = iconImage.tint.WithAlpha(mergeGuideAlpha);
        foreach (SceneObject star in tierObj)
        {
            Image image = star.Need<Image>();
            image.tint = image.tint.WithAlpha(mergeGuideAlpha);
        }
    }

    public void SetHighlight(bool highlight) => highlightObject.IsOn = highlight;

    /// <summary>Dims a piece that doesn't fit the filters.</summary>
    public void SetDimmed(bool dimmed)
    {
        iconImage.tint = Color.White.WithAlpha(dimmed ? dimmedAlpha : 1);
        rarityImage.grey = dimmed ? 1 - dimmedAlpha : 0;
    }

    /// <summary>Marks a new piece. A protected piece never counts as new.</summary>
    public void SetNewItemPinVisible(bool visible)
    {
        pinObject.IsOn = visible && Equipment is not { IsProtected: true };
        if (!pinObject.IsOn)
            HideCombineSuccessFx();
    }

    public void SetButtonInteractableState(bool interactable) => button.isPressable = interactable;

    public void SetSlotEnforceChrome(int slotEnforceLevel, bool showUpgradeAlert)
    {
        slotEnforceLevelText.Value = $"+{slotEnforceLevel}";
        slotEnforceLevelText.Object.IsOn = true;
        slotEnforceUpgradeAlert.IsOn = showUpgradeAlert;
        ShowBadge();
    }

    /// <summary>Shows the level of the slot in which the piece would be worn.</summary>
    public void SetEquipUISlotLevelLabel(int slotLevel) =>
        SetSlotEnforceChrome(Math.Max(0, slotLevel), showUpgradeAlert: false);

    /// <summary>Shows a piece of the bag with all its marks.</summary>
    public void ShowInBag(
        EquipmentInstance piece,
        Action<EquipmentInstance> tapped,
        bool isDimmed,
        bool isChosen,
        bool isNew
    )
    {
        Setup(piece, _ => tapped(piece));
        SetEquipUISlotLevelLabel(EquipmentManager.Instance.GetEquipmentSlotLevel(piece.Data.equipmentType));
        SetDimmed(isDimmed);
        SetHighlight(isChosen);
        SetNewItemPinVisible(isNew);
    }

    public void ClearSlotEnforceChrome() => slotEnforceLevelText.Object.IsOn = slotEnforceUpgradeAlert.IsOn = false;

    public void PlayCombineSuccessFx(ItemRarity rarity) => mergeSuccessFxRoot.Play(rarity);

    public void HideCombineSuccessFx() => mergeSuccessFxRoot.Object.IsOn = false;

    public void SetShowActionsOnInfoPopup(bool show) => showActionsOnInfoPopup = show;

    /// <summary>Shows or hides the small sign that tells the kind of the piece.</summary>
    public void SetEquipCategoryBadgeAllowed(bool allowed)
    {
        _isBadgeAllowed = allowed;
        ShowBadge();
    }

    /// <summary>Rocks a new piece, so that the player looks at it.</summary>
    public void Rock()
    {
        Game.Tweens.Kill(thing);
        thing.Shake(RockDegrees, RockSeconds).After(RockAfterSeconds);
    }

    /// <summary>Shows the piece only when its flying picture has arrived, with a flash in its colour.</summary>
    public void Land(float afterSeconds)
    {
        if (Equipment is not { } piece)
            return;
        Game.Tweens.Kill(thing);
        thing.Object.LocalScale = default;
        rarityImage.flashColor = iconImage.flashColor = EquipmentNames.ColorOf(piece.CurrentRarity);
        Game.Tweens.Run(thing, PopSeconds, part =>
            {
                thing.Object.LocalScale = new(float.Lerp(PopScale, 1, part));
                rarityImage.flash = iconImage.flash = 1 - part;
            })
            .With(Ease.Linear)
            .After(afterSeconds);
    }

    public void OpenDetails()
    {
        if (Equipment is { } piece)
            PopupCanvasManager.Instance.OpenEquipmentInfoPopup(
                piece,
                Object.Position,
                showActionsOnInfoPopup && !_isPreview
            );
    }

    protected override void Created()
    {
        button.Authored += () => _onClickCallback?.Invoke(Equipment);
        button.Held += OpenDetails;
        well.Object.IsOn = !isBare;
        if (!_isFilled)
            SetEmpty();
    }

    protected override void Enabled() => ResolveConfiguredPreviewEquipmentIfNeeded();

    /// <summary>A ring fills while the cell is held.</summary>
    protected override void Update()
    {
        if (!button.IsHeldDown || button.holdSeconds <= 0)
            _heldSince = null;
        else
            _heldSince ??= Clock.RealTime;
        float part = _heldSince is { } since ? (float)(Clock.RealTime - since) / longPressDuration : 0;
        longPressIndicator.filled = part;
        longPressIndicator.Object.IsOn = part is > RingFrom and < 1;
    }

    /// <summary>A cell that is shown again must be at rest.</summary>
    protected override void Disabled() => Rest();

    void Bind(
        EquipmentInstance? equipment,
        Action<EquipmentInstance?>? onClickCallback,
        bool isMergeContext,
        bool isPreview
    )
    {
        if (equipment is null)
        {
            SetEmpty();
            return;
        }
        // Events redraw cells in the middle of their motion.
        bool isSame = equipment.InstanceID == Equipment?.InstanceID;
        ShowPicture(equipment.Data.itemIcon, equipment.CurrentRarity, equipment.Data.tier, keepsMoving: isSame);
        Equipment = equipment;
        _onClickCallback = onClickCallback;
        _isPreview = isPreview;
        button.isPressable = true;
        button.holdSeconds = longPressDuration;
        protectObject.IsOn = equipment.IsProtected && !isBare;
        ShowGleam(equipment.CurrentRarity, isMergeContext);
    }

    void ShowPicture(Picture? icon, ItemRarity rarity, int tier, bool keepsMoving = false)
    {
        Clear(keepsMoving);
        rarityImage.picture = raritySprites[Math.Clamp((int)rarity, 0, raritySprites.Length - 1)];
        rarityImage.Object.IsOn = true;
        ShowIcon(icon);
        for (int i = 0; i < tierObj.Length; i++)
            tierObj[i].IsOn = i < tier;
        // Without a well around the cell, the stars stand in the middle of the frame. Their parent has a box of its
        // own.
        if (isBare)
            tierObj[0].Parent!.Need<Box>().Shift = new(-LeftOfMiddle + StarStep * tier / 2, StarsHigher);
    }

    void ShowIcon(Picture? icon)
    {
        iconImage.picture = icon;
        iconImage.Object.IsOn = icon is not null;
    }

    /// <summary>Makes the cell empty and unpressable. Each setup begins with this.</summary>
    void Clear(bool keepsMoving = false)
    {
        Equipment = null;
        _onClickCallback = null;
        _isPreview = false;
        _isFilled = true;
        button.isPressable = false;
        button.holdSeconds = 0;
        canvasGroup.alpha = 1;
        canvasGroup.isLocked = false;
        canvasGroup.letsThrough = false;
        foreach (
            Component part in (ReadOnlySpan<Component>)
                [rarityImage, iconImage, silhouette, equipCategoryIconImage, countText, longPressIndicator]
        )
            part.Object.IsOn = false;
        foreach (
            SceneObject sign in (ReadOnlySpan<SceneObject>)
                [highlightObject, pinObject, protectObject, fxTier4, fxTier5, fxTier6]
        )
            sign.IsOn = false;
        iconImage.tint = Color.White;
        rarityImage.grey = 0;
        foreach (SceneObject star in tierObj)
        {
            star.IsOn = false;
            star.Need<Image>().tint = Color.White;
        }
        ClearSlotEnforceChrome();
        HideCombineSuccessFx();
        if (!keepsMoving)
            Rest();
    }

    void Rest()
    {
        Game.Tweens.Kill(thing);
        thing.Object.LocalScale = new(1);
        thing.Object.LocalAngle = 0;
        rarityImage.flash = iconImage.flash = 0;
        _heldSince = null;
    }

    /// <param name="isMergeContext">On the anvil fewer pieces gleam.</param>
    void ShowGleam(ItemRarity rarity, bool isMergeContext)
    {
        SceneObject? gleam = rarity switch
        {
            ItemRarity.Rare => fxTier4,
            ItemRarity.Unique => !isMergeContext && Equipment is { Data.isSRank: true } ? fxTier6 : fxTier5,
            ItemRarity.Legend => fxTier6,
            ItemRarity.Mythic => isMergeContext ? null : fxTier6,
            _ => null,
        };
        fxTier4.IsOn = gleam == fxTier4;
        fxTier5.IsOn = gleam == fxTier5;
        fxTier6.IsOn = gleam == fxTier6;
    }

    /// <summary>
    /// The sign says to which slot the level belongs. Alone it would be a mere speck below the frame.
    /// </summary>
    void ShowBadge()
    {
        if ((Equipment?.Data.equipmentType ?? place) is not { } type)
            return;
        equipCategoryIconImage.Object.IsOn = _isBadgeAllowed && !isBare && slotEnforceLevelText.Object.IsOn;
        equipCategoryIconImage.picture = equipCategorySprites[(int)type];
    }

    void ResolveConfiguredPreviewEquipmentIfNeeded()
    {
        if (previewEquipmentItemId < 1 || _previewEquipmentResolved || Equipment is not null)
            return;
        _previewEquipmentResolved = true;
        if (DataManager.Instance.ItemDB.GetItemByID(previewEquipmentItemId) is EquipmentItem item)
            SetupPreview(new(item), isMergeContext: false);
        else
            Log.Warning(
                $"[EquipmentSlotUI] {Object.Name}: previewEquipmentItemId {previewEquipmentItemId} is no equipment."
            );
    }
}
