/// <summary>What the player does to reach the levels of a pass.</summary>
public enum PassKind
{
    /// <summary>Points that daily quests give.</summary>
    Points,
    Astra,

    /// <summary>Stages of one chapter, which the server counts.</summary>
    CampaignStages,
    Stages,
    Draws,
    MineFloors,
}
