/// <summary>The map on which a stage of the campaign is chosen. Whoever has it adds itself to the game.</summary>
public interface ICampaignMap
{
    bool IsOpen { get; }

    /// <summary>False when it can't be opened now.</summary>
    /// <param name="onConfirmEnter">Called with the stage and the multiplier. The map stays until <see cref="CompleteEntryRequest"/>.</param>
    bool OpenForCampaign(Action<CampaignStageRoute, int> onConfirmEnter);

    void Close();

    /// <param name="success">Whether the run was opened. If not, the player may choose again.</param>
    void CompleteEntryRequest(bool success);
}
