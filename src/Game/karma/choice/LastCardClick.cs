using System.Numerics;
using Engine;

/// <summary>
/// Remembers the last click that brought a karma card to the front. The row moves then, and another card comes to lie
/// under a pointer that stays where it is. The next click there may still be meant for the first card.
/// </summary>
sealed class LastCardClick(Clock clock)
{
    /// <summary>In canvas units: a pointer that has moved less is still in the same place.</summary>
    const float SamePlace = 40;

    /// <summary>A player who takes longer for the next click has seen which card lies there now.</summary>
    const float HasteSeconds = 0.8f;

    Vector2 _pointer;
    Vector2? _place;
    double _time;

    /// <summary>Whether the pointer is still where that click was.</summary>
    public bool IsInSamePlace => _place is not null;

    public bool WasJustNow => !clock.IsRealOver(_time + HasteSeconds);

    /// <summary>Call it wherever the pointer goes.</summary>
    public void Follow(int pointer, Vector2 place)
    {
        _pointer = place;
        if (_place is { } clicked && Vector2.Distance(clicked, place) > SamePlace)
            _place = null;
    }

    public void Remember()
    {
        _place = _pointer;
        Renew();
    }

    /// <summary>The player has clicked again on the card that he had called.</summary>
    public void Renew() => _time = clock.RealTime;

    public void Forget() => _place = null;
}
