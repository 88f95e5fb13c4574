/// <summary>A thrown sword that lies where it fell, until the hero takes it back.</summary>
public sealed class EgoSwordItem : Item
{
    IThrowsSwords? _thrower;
    EgoSwordFlightToken _flight;
    bool _isRecovered;

    /// <summary>Makes the item that lies in the room after one flight of the sword.</summary>
    public EgoSwordItem Bind(IThrowsSwords thrower, EgoSwordFlightToken flight)
    {
        var sword = (EgoSwordItem)MemberwiseClone();
        sword._thrower = thrower;
        sword._flight = flight;
        return sword;
    }

    /// <summary>False for another hero's sword, and for one that was taken back.</summary>
    public bool TryGetFlightToken(IThrowsSwords thrower, out EgoSwordFlightToken flight)
    {
        flight = _flight;
        return !_isRecovered && _thrower == thrower;
    }

    protected override void Take(Pickup found)
    {
        if (_isRecovered)
            return;
        _isRecovered = true;
        _thrower?.TryRecoverSword(_flight);
        base.Take(found with { Times = 1 });
    }
}

/// <summary>Tells one flight of a sword from all others.</summary>
public readonly record struct EgoSwordFlightToken(int RoomGeneration, int Slot, int Flight);

public interface IThrowsSwords
{
    /// <summary>False when that sword has come back already.</summary>
    bool TryRecoverSword(EgoSwordFlightToken flight);
}
