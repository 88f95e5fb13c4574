/// <summary>
/// Keeps track of where each sword is. Swords are addressed by tokens; one from an earlier room or flight has no
/// effect.
/// </summary>
public sealed class EgoSwordAmmoState
{
    readonly List<Sword> _swords = [];
    int _roomGeneration,
        _limit;

    public enum SwordLocation
    {
        Ready = 0,
        Flying = 1,
        Ground = 2,

        /// <summary>The sword takes no further part in this room.</summary>
        Retired = 3,
    }

    public int GrantedCount => _swords.Count;
    public int ActiveCount => Math.Min(_limit, GrantedCount);
    public int ReadyCount => CountReady(GrantedCount);
    public int UsableAmmoCount => CountReady(ActiveCount);

    public void BeginRoom(int count)
    {
        _roomGeneration++;
        _limit = Math.Max(0, count);
        _swords.Clear();
        for (int i = 0; i < _limit; i++)
            _swords.Add(new());
    }

    /// <summary>Takes all swords back, and those still in the air count no more.</summary>
    public void Clear() => BeginRoom(0);

    /// <summary>A lower limit applies at once, a higher one only from the next room on.</summary>
    public void SetLimit(int count)
    {
        _limit = Math.Max(0, count);
        for (int i = ActiveCount; i < GrantedCount; i++)
            if (_swords[i].Location == SwordLocation.Ground)
                _swords[i].Location = SwordLocation.Retired;
    }

    public bool TryLaunch(out EgoSwordFlightToken token)
    {
        for (int slot = 0; slot < ActiveCount; slot++)
        {
            if (_swords[slot] is not { Location: SwordLocation.Ready } sword)
                continue;
            (sword.Location, sword.Flight) = (SwordLocation.Flying, sword.Flight + 1);
            token = new(_roomGeneration, slot, sword.Flight);
            return true;
        }
        token = default;
        return false;
    }

    /// <summary>If the limit has fallen meanwhile, the sword disappears when it lands.</summary>
    public bool TryLand(EgoSwordFlightToken token) =>
        TryMove(token, SwordLocation.Flying, token.Slot < ActiveCount ? SwordLocation.Ground : SwordLocation.Retired);

    public bool TryRecover(EgoSwordFlightToken token) => TryMove(token, SwordLocation.Ground, SwordLocation.Ready);

    public bool TryCancelLaunch(EgoSwordFlightToken token) => TryMove(token, SwordLocation.Flying, SwordLocation.Ready);

    public bool IsGrounded(EgoSwordFlightToken token) => Find(token) is { Location: SwordLocation.Ground };

    bool TryMove(EgoSwordFlightToken token, SwordLocation from, SwordLocation to)
    {
        if (Find(token) is not { } sword || sword.Location != from)
            return false;
        sword.Location = to;
        return true;
    }

    Sword? Find(EgoSwordFlightToken token)
    {
        if (token.RoomGeneration != _roomGeneration || token.Slot < 0 || token.Slot >= GrantedCount)
            return null;
        Sword sword = _swords[token.Slot];
        return sword.Flight == token.Flight ? sword : null;
    }

    int CountReady(int count)
    {
        int ready = 0;
        for (int i = 0; i < count; i++)
            if (_swords[i].Location == SwordLocation.Ready)
                ready++;
        return ready;
    }

    public sealed class Sword
    {
        public SwordLocation Location { get; set; }

        /// <summary>How many times the sword has been launched.</summary>
        public int Flight { get; set; }
    }
}
