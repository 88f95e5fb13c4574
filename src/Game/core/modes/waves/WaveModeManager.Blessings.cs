/// <summary>
/// Between two waves the altars of the room offer blessings. The hero takes one of them; then all offer anew.
/// </summary>
public partial class WaveModeManager
{
    RoomController? _offeringRoom;
    BlessingAltarController? _chosen;

    /// <summary>Altars draw anew whenever it changes.</summary>
    public int BlessingOfferRevision { get; private set; }

    /// <summary>Until the next wave begins.</summary>
    public void OfferBlessings(RoomController room)
    {
        _offeringRoom = room;
        _chosen = null;
        BlessingOfferRevision++;
        SetState(WaveState.Waiting);
    }

    public bool HasBlessingOffersFor(RoomController? room) =>
        CurrentState == WaveState.Waiting && room is not null && room == _offeringRoom;

    public bool IsBlessingChoiceAvailable(RoomController? room) => _chosen is null && HasBlessingOffersFor(room);

    public bool IsSelectedBlessing(BlessingAltarController altar) =>
        altar == _chosen && CurrentState == WaveState.Waiting;

    /// <summary>Again for an altar whose blessing could not be laid.</summary>
    public bool TrySelectBlessing(BlessingAltarController altar)
    {
        if (!altar.IsInteractable)
            return false;
        _chosen = altar;
        return true;
    }

    public bool CompleteBlessingSelection(BlessingAltarController altar)
    {
        if (!IsSelectedBlessing(altar))
            return false;
        _chosen = null;
        BlessingOfferRevision++;
        return true;
    }
}
