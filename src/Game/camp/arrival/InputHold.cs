/// <summary>
/// Keeps the hero from walking away until the arrival has shown its news. An offer opens last, if there is one. As long
/// as it may still open, the other steps don't let him go.
/// </summary>
public sealed class InputHold(GameManager game)
{
    bool _mayOfferOpen;

    public bool IsHeld { get; private set; }

    /// <summary>
    /// The number of the newest hold. It tells an arrival whether another camp has taken over the hold meanwhile.
    /// </summary>
    public int Generation { get; private set; }

    /// <returns>The new <see cref="Generation"/>.</returns>
    public int Take()
    {
        IsHeld = true;
        game.StopPlay(this);
        return ++Generation;
    }

    /// <summary>Notes whether an offer may still open. If not, the hero can go.</summary>
    public void ExpectOffer(bool mayOpen)
    {
        _mayOfferOpen = mayOpen;
        ReleaseUnlessOfferOpens();
    }

    /// <summary>Called by the steps that come before the offer.</summary>
    public void ReleaseUnlessOfferOpens()
    {
        if (!_mayOfferOpen)
            Drop();
    }

    /// <summary>Lets the hero go, even if an offer may still open. The phase of the arrival ends, too.</summary>
    public void Drop()
    {
        IsHeld = false;
        _mayOfferOpen = false;
        game.ResumePlay(this);
        game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }
}
