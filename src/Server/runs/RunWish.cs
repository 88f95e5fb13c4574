namespace Server;

/// <summary>A run that the player wants to start.</summary>
/// <param name="Id">The id of the run. Requests with the same id mean the same run, whatever their keys.</param>
/// <param name="IsListed">
/// Whether the stage was chosen in the list of normal stages. How much an old stage pays is counted differently there.
/// </param>
/// <param name="SecondsAgo">How long ago the player has paid.</param>
readonly record struct RunWish(
    CampaignStageRoute Route,
    int Amount,
    int PlayerType,
    string Id,
    long Seed,
    long KarmaSeed,
    int Multiplier,
    float Scale,
    bool IsListed,
    int SecondsAgo
);
