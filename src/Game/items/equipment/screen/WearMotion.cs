using Engine;

/// <summary>Lets pieces fly between the bag and the hero, who cheers when he gets one.</summary>
sealed class WearMotion(EquipUI screen, IReadOnlyList<EquipmentSlotUI> bag)
{
    const float FlightSeconds = 0.2f,
        CheerSeconds = 1.2f;

    double? _calmAt;

    public void PutOn(EquipmentInstance piece, Area from, Area to, EquipmentSlotUI place)
    {
        screen.coming.Fly(piece.Data.itemIcon, from, to, FlightSeconds);
        place.Land(FlightSeconds);
        screen.previewCharacterImageSet.figure.Play("cheer");
        _calmAt = screen.Clock.RealTime + CheerSeconds;
    }

    public void TakeOff(EquipmentInstance piece, Area from) =>
        screen.going.Fly(piece.Data.itemIcon, from, AreaOfReturned(piece), FlightSeconds);

    public void Update()
    {
        if (_calmAt is not { } end || !screen.Clock.IsRealOver(end))
            return;
        _calmAt = null;
        screen.previewCharacterImageSet.figure.Play("idle");
    }

    public static Area AreaOf(EquipmentSlotUI slot)
    {
        Box box = slot.iconImage.Object.Need<Box>();
        // The icon of an empty place was never laid out.
        box.LayoutNow();
        return box.AreaOnCanvas;
    }

    /// <summary>The piece's new cell, or the top of the bag when that cell isn't in sight.</summary>
    Area AreaOfReturned(EquipmentInstance piece)
    {
        Area all = screen.slotContainer.Object.Need<Box>().AreaOnCanvas;
        foreach (EquipmentSlotUI slot in bag)
            if (
                slot.IsActive
                && slot.Equipment?.InstanceID == piece.InstanceID
                && AreaOf(slot) is var cell
                && all.Contains(cell.Middle)
            )
                return cell;
        return new(new(all.Middle.X, all.Most.Y), default);
    }
}
