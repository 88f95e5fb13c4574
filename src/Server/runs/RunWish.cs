namespace Server;

/// <summary>A run that a player would like to pay for.</summary>
/// <param name="Id">It is one run, however often and by whatever key it is asked for.</param>
/// <param name="IsListed">
/// The stage was chosen by its number in the list of normal stages, which has its own rule for old ones.
/// </param>
readonly record struct RunWish(
    CampaignStageRoute Route,
    int Amount,
    int PlayerType,
    string Id,
    long Seed,
    long KarmaSeed,
    int Multiplier,
    float Scale,
    bool IsListed
);
