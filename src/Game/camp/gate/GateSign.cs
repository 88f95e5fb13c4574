using Engine;

/// <summary>
/// The text above the gate of the camp. A newcomer's first run begins without a question, so he reads here beforehand
/// where the gate leads and what the run costs.
/// </summary>
public sealed class GateSign : Component
{
    /// <summary>In cells above the arch.</summary>
    public float height = 2.05f;

    /// <summary>
    /// The edition of the texts with which the sign was written, and whether for a wide window. Null while it is
    /// hidden.
    /// </summary>
    (int Edition, bool IsWide)? _written;

    protected override void Update()
    {
        (int Edition, bool IsWide)? due =
            GameManager.Instance.CurrentState == GameManager.GameState.Camp
            && SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted
            && !SaveLoadDataManager.Instance.IsCampTutorialDone
                ? (Game.Of<Texts>().Edition, WhenWide.IsWide(Game.Screens))
                : null;
        if (due == _written)
            return;
        InGameMessageManager messages = InGameMessageManager.Instance;
        _written = due;
        if (due is not { } written)
        {
            messages.HidePersistentMessage(Object);
            return;
        }
        // Two large lines would reach into the shade at the top of a wide window.
        string between = written.IsWide ? " · " : "\n";
        messages.ShowPersistentMessage(
            $"{CampaignStage.OfRun.Title}{between}{Game.Of<Texts>().Format("entry.enter", RunEntry.Price)}",
            Object,
            overrideOffset: height
        );
    }

    protected override void Disabled()
    {
        _written = null;
        if (InGameMessageManager.TryGetInstance(out InGameMessageManager? messages))
            messages.HidePersistentMessage(Object);
    }
}
