/// <summary>
/// Keeps the hero where he stands until the arrival has shown its news. While an offer may still come,
/// <see cref="Release"/> doesn't let him go yet.
/// </summary>
public sealed class InputHold(GameManager game)
{
    public bool IsHeld { get; private set; }

    /// <summary>
    /// The number of the last hold. By it an arrival knows whether another camp has taken a hold meanwhile.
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
