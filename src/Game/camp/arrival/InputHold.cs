/// <summary>
/// Keeps the hero from walking away until the arrival has shown its news. While an offer may still open,
/// <see cref="Release"/> goes on holding him.
/// </summary>
public sealed class InputHold(GameManager game)
{
    public bool IsHeld { get; private set; }

    /// <summary>
    /// The number of the newest hold. It tells an arrival whether another camp has taken over the hold meanwhile.
    /// </summary>
    public int Generation { get; private set; }

    public bool WaitsForOffer { get; set; }

    /// <returns>The new <see cref="Generation"/>.</returns>
    public int Take()
    {
        IsHeld = true;
        game.StopPlay(this);
        return ++Generation;
    }

    public void Release()
    {
        if (!WaitsForOffer)
            Drop();
    }

    /// <summary>Lets the hero go, even if an offer may still come.</summary>
    public void Drop()
    {
        IsHeld = false;
        WaitsForOffer = false;
        game.ResumePlay(this);
        game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }
}
