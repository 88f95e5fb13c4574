/// <summary>What brings the levels of a pass.</summary>
public enum PassKind
{
    /// <summary>Given for daily quests.</summary>
    Points,
    Astra,

    /// <summary>Stages of one chapter, which the server counts.</summary>
    CampaignStages,
    Stages,
    Draws,
    MineFloors,
}
