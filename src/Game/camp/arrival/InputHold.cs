/// <summary>
/// Keeps the hero where he stands until the camp has said what it has to say. As long as an offer may still come,
/// whoever lets go only says that he is ready.
/// </summary>
public sealed class InputHold(GameManager game)
{
    public bool IsHeld { get; private set; }

    /// <summary>Another camp may be built meanwhile, and its hold is its own.</summary>
    public int Generation { get; private set; }

    public bool WaitsForOffer { get; set; }

    /// <summary>Gives the number by which it is known.</summary>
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

    /// <summary>Whatever may still come.</summary>
    public void Drop()
    {
        IsHeld = false;
        WaitsForOffer = false;
        game.ResumePlay(this);
        game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }
}
