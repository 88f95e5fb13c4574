using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static EquipmentService;

/// <summary>
/// The account's equipment as the server last told it. For a minute it is used without asking again. Whoever asks
/// during a request gets the answer to that one.
/// </summary>
sealed class KnownEquipment
{
    const int FreshSeconds = 60;

    EquipmentStateCache _known = new();
    TimeSpan _freshUntil = TimeSpan.MinValue;

    /// <summary>The request whose answer is still awaited.</summary>
    Task<EquipmentStateCache?>? _underWay;

    /// <summary>Counts the requests, so that only the answer to the newest one is taken.</summary>
    int _reads;

    /// <summary>Counts the changes. An answer from before the last one is out of date.</summary>
    public int Changes { get; private set; }

    /// <summary>The number of pieces; null while they aren't known.</summary>
    public int? Count => _known.Equipment?.Count;
    public EquipmentSlotLevelsDto? SlotLevels => _known.SlotLevels;

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    /// <summary>A copy that the caller may change; null when the server doesn't answer.</summary>
    /// <param name="isForced">Asks the server in any case.</param>
    /// <param name="needsLevels">Whether the pieces alone aren't enough.</param>
    public async Task<EquipmentStateCache?> Read(bool isForced, bool needsLevels)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return null;
        bool isKnown = _known.Equipment is not null && (!needsLevels || _known.SlotLevels is not null);
        if (!isForced && isKnown && Now < _freshUntil)
            return _known.Copy();
        if (isForced || _underWay is not { IsCompleted: false })
        {
            _reads++;
            _underWay = Fetch(_reads);
        }
        int asked = _reads;
        EquipmentStateCache? found = await _underWay;
        // Somebody else who waited for the same answer may have begun a change by now.
        return found is not null && asked == _reads ? found.Copy() : null;
    }

    public void Keep(List<EquipmentEntryDto> pieces)
    {
        _known.Equipment = pieces;
        _freshUntil = Now + TimeSpan.FromSeconds(FreshSeconds);
    }

    public void Keep(EquipmentSlotLevelsDto levels) => _known.SlotLevels = levels;

    /// <summary>Makes the game drop all answers that are still on their way, and ask again next time.</summary>
    public void Invalidate()
    {
        _underWay = null;
        _freshUntil = TimeSpan.MinValue;
        _reads++;
        Changes++;
    }

    /// <summary>Called when another account begins to play.</summary>
    public void Forget()
    {
        Invalidate();
        _known = new();
    }

    async Task<EquipmentStateCache?> Fetch(int number)
    {
        ServerAnswer<EquipmentStateResponse> answer = await BackendClient.Ask(
            BackendClients.Equipment.GetStateAsync(CancellationToken.None)
        );
        if (answer.Said is not { items: { } items } said || number != _reads)
            return null;
        var found = new EquipmentStateCache
        {
            Equipment = MapFirebaseEntries(items),
            SlotLevels = Levels(said.slotLevels),
        };
        _known = found.Copy();
        _freshUntil = Now + TimeSpan.FromSeconds(FreshSeconds);
        return found;
    }
}
