using Engine;

/// <summary>
/// The text above the way out of Hazel's room. A player who comes back from a run expects his camp, and reads here how
/// to get there.
/// </summary>
public sealed class HazelsSign : Component
{
    public required KarmaShopPortal portal;

    /// <summary>In cells above the arch.</summary>
    public float height = 1.6f;

    string? _written;

    protected override void Update()
    {
        bool isQuiet =
            GameManager.Instance.CurrentState == GameManager.GameState.Camp
            && !GameManager.Instance.onTransition
            && !TutorialManager.Instance.IsRunningSequence;
        string? due =
            !isQuiet ? null
            : portal.IsOpen ? "hazel.to_camp"
            : "hazel.talk";
        if (due == _written)
            return;
        InGameMessageManager messages = InGameMessageManager.Instance;
        _written = due;
        if (due is null)
            messages.HidePersistentMessage(Object);
        else
            messages.ShowPersistentLocalizedMessage(due, Object, overrideOffset: height);
    }

    protected override void Disabled()
    {
        _written = null;
        if (InGameMessageManager.TryGetInstance(out InGameMessageManager? messages))
            messages.HidePersistentMessage(Object);
    }
}
