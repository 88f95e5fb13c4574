namespace Server;

/// <summary>A run that a player would like to pay for.</summary>
readonly record struct RunWish(CampaignStageRoute Route, int Amount, int PlayerType, string Id, long Seed, long KarmaSeed, int Multiplier, float Scale);
