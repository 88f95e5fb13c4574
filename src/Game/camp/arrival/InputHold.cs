/// <summary>
/// Keeps the hero from walking away when he arrives in the camp, until it is certain that no offer opens or until the
/// player has closed it. Whatever waits for a server lets him go earlier.
/// </summary>
public sealed class InputHold(GameManager game)
{
    public bool IsHeld { get; private set; }

    public void Take()
    {
        IsHeld = true;
        game.StopPlay(this);
        Reach(GameManager.CampEntryPhase.MapBuild);
    }

    /// <summary>Notes how far the arrival has come. It has no phase any more once the hero can walk.</summary>
    public void Reach(GameManager.CampEntryPhase phase)
    {
        if (IsHeld)
            game.SetCampEntryPhase(phase);
    }

    /// <summary>Lets the hero go. The phase of the arrival ends, too.</summary>
    public void Drop()
    {
        IsHeld = false;
        game.ResumePlay(this);
        game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }
}
