/// <summary>
/// Between two waves the altars of the room offer blessings. The hero takes one of them; then all offer anew.
/// </summary>
public partial class WaveModeManager
{
    /// <summary>The room whose altars offer blessings while the hero waits.</summary>
    RoomController? _offeringRoom;

    /// <summary>
    /// The altar whose blessing the hero is laying on his board. Until he has, the others offer nothing.
    /// </summary>
    BlessingAltarController? _chosen;

    /// <summary>Each altar draws a new blessing whenever this number changes.</summary>
    public int BlessingOfferRevision { get; private set; }

    /// <summary>The altars offer blessings until the next wave begins.</summary>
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

    /// <summary>
    /// The hero takes this altar's blessing. He may also take the one that he has chosen before but could not lay.
    /// </summary>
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

    void ForgetOffers()
    {
        _offeringRoom = null;
        _chosen = null;
    }
}
