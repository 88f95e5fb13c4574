using Audio.SFX;
using Engine;

/// <summary>
/// The piece that is chosen on the screen of equipment. Its cells are marked, it is compared with the worn one, and the
/// buttons below it put it on, take it off or protect it.
/// </summary>
/// <param name="bag">The cells of the bag that were made so far.</param>
sealed class PieceInHand(EquipUI screen, IReadOnlyList<EquipmentSlotUI> bag, NewPieces news, WearMotion motion)
{
    /// <summary>
    /// Whether the choice may stay empty, since the player has just put something on or sorted the bag.
    /// </summary>
    bool _isAtRest;

    public EquipmentInstance? Piece { get; private set; }

    static EquipmentManager Equipment => EquipmentManager.Instance;

    public void Choose(EquipmentInstance piece)
    {
        TouchNew(piece);
        if (piece == Piece)
            return;
        Mark(Piece, false);
        Piece = piece;
        _isAtRest = false;
        Mark(piece, true);
        Show();
    }

    /// <summary>Chooses a piece. With keys, the next press puts it on or takes it off.</summary>
    public void Take(EquipmentInstance piece)
    {
        Choose(piece);
        KeyCursor.Instance.OfferNext(
            screen.unequipButton.Object.IsOn ? screen.unequipButton
            : screen.equipButton.Object.IsOn ? screen.equipButton
            : screen.equipWorseButton
        );
    }

    /// <param name="isAtRest">Whether the choice may stay empty when the pieces change.</param>
    public void LayBack(bool isAtRest)
    {
        _isAtRest = isAtRest;
        Mark(Piece, false);
        Piece = null;
        Show();
    }

    /// <summary>Called when the screen closes.</summary>
    public void Forget()
    {
        Piece = null;
        _isAtRest = false;
    }

    /// <summary>
    /// Finds the piece again by its id, since all pieces may have been created anew. If none is chosen, this chooses
    /// one, unless the choice may stay empty.
    /// </summary>
    /// <param name="inBag">The pieces of the bag, in the order in which the player sees them.</param>
    public void FindAgain(List<EquipmentInstance> inBag)
    {
        Piece = Equipment.FindOwnedEquipment(Piece?.InstanceID);
        if (Piece is null && !_isAtRest)
            Piece = FindWorthwhile(inBag);
        if (Piece is { } found)
        {
            TouchNew(found);
            Mark(found, true);
        }
        Show();
    }

    public void Wear()
    {
        if (Piece is not { } piece)
            return;
        EquipmentType type = piece.Data.equipmentType;
        EquipmentInstance? before = Equipment.EquippedItems.GetValueOrDefault(type);
        EquipmentSlotUI place = screen.Worn[type];
        Area from = WearMotion.AreaOf(screen.selectionPanel.chosen),
            to = WearMotion.AreaOf(place);
        Equipment.Equip(piece);
        // Nothing has changed if the disk has refused, or if the hero wore it already.
        if (Equipment.EquippedItems.GetValueOrDefault(type)?.InstanceID != piece.InstanceID || before == piece)
            return;
        LayBack(isAtRest: true);
        motion.PutOn(piece, from, to, place);
        if (before is not null)
            motion.TakeOff(before, to);
    }

    public void TakeOff()
    {
        if (Piece is not { } piece)
            return;
        Area from = WearMotion.AreaOf(screen.Worn[piece.Data.equipmentType]);
        Equipment.Unequip(piece.Data.equipmentType);
        if (!Equipment.EquippedItems.ContainsKey(piece.Data.equipmentType))
            motion.TakeOff(piece, from);
    }

    /// <summary>Protects the piece, or ends that.</summary>
    public async Task Protect()
    {
        if (Piece is not { } piece)
            return;
        Sfx.Play(SfxId.UI_Toggle);
        Task<bool> saved = Equipment.SetProtectedAsync(piece, !piece.IsProtected);
        ShowProtection();
        await saved;
        if (screen.IsActive)
            ShowProtection();
    }

    /// <summary>
    /// The best piece that would make the hero stronger. If there is none, the worn piece of the same kind as the first
    /// in the bag.
    /// </summary>
    static EquipmentInstance? FindWorthwhile(List<EquipmentInstance> inBag)
    {
        if (inBag.Count == 0)
            return null;
        return inBag.Find(piece =>
            ShownStat.IsBetter(piece, Equipment.EquippedItems.GetValueOrDefault(piece.Data.equipmentType)) == true
        )
            ?? Equipment.EquippedItems.GetValueOrDefault(inBag[0].Data.equipmentType)
            ?? inBag[0];
    }

    /// <summary>A new piece that was touched isn't new any more.</summary>
    void TouchNew(EquipmentInstance piece)
    {
        if (news.Forget(piece))
            ForCellsOf(piece, static cell => cell.SetNewItemPinVisible(false));
    }

    void Mark(EquipmentInstance? piece, bool isChosen)
    {
        if (piece is not null)
            ForCellsOf(
                piece,
                isChosen ? static cell => cell.SetHighlight(true) : static cell => cell.SetHighlight(false)
            );
    }

    void ForCellsOf(EquipmentInstance piece, Action<EquipmentSlotUI> change)
    {
        foreach (EquipmentSlotUI cell in bag.Concat(screen.Worn.All))
            if (cell.Equipment?.InstanceID == piece.InstanceID)
                change(cell);
    }

    void Show()
    {
        screen.selectionPanel.Object.IsOn = Piece is not null;
        screen.hint.Object.IsOn = Piece is null;
        screen.hintText.Show(
            Equipment.Inventory.Count == 0 && Equipment.EquippedItems.Count == 0 ? "equipment.none" : "equipment.hint"
        );
        ShowProtection();
        if (Piece is not { } piece)
            return;
        EquipmentInstance? worn = Equipment.EquippedItems.GetValueOrDefault(piece.Data.equipmentType);
        screen.selectionPanel.Show(piece, worn);
        screen.effect.WriteBy(() => EquipmentSubOptionLocalizationUtil.GetEffectText(piece));
        bool isWorse = screen.selectionPanel.IsBetter == false;
        ShowGain(piece, worn);
        screen.equipButton.Object.IsOn = worn != piece && !isWorse;
        screen.equipWorseButton.Object.IsOn = worn != piece && isWorse;
        screen.unequipButton.Object.IsOn = worn == piece;
        screen.mergeButton.isPressable = !EquipmentMergeManager.IsManualMergeSelectionBlocked(piece);
    }

    /// <summary>Shows how the hero's power would change with a piece that he doesn't wear.</summary>
    void ShowGain(EquipmentInstance piece, EquipmentInstance? worn)
    {
        AttributeSystem? hero = piece == worn ? null : GameManager.Instance.ActivePlayer?.AttributeSystem;
        screen.gain.Object.IsOn = hero is not null;
        if (hero is null)
            return;
        int more = Equipment.GainOf(hero, piece);
        screen.gain.Value = CombatPowerDisplayFormat.FormatChange(more);
        screen.gain.color = more < 0 ? screen.worse : null;
    }

    void ShowProtection()
    {
        screen.protectButton.isPressable = Piece is not null && !Equipment.IsProtectionChangePending;
        screen.protectButtonImage.picture = Piece is { IsProtected: true }
            ? screen.protectStarOn
            : screen.protectStarOff;
    }
}
