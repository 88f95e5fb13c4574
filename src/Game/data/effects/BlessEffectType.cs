/// <summary>The effects of blessings.</summary>
public enum BlessEffectType
{
    /// <summary>
    /// The enumerations for players, surroundings and the board start at 1001 too, so a number
    /// identifies an effect only together with its category.
    /// </summary>
    SuperNova = 1001,
    BlueSuperNova = 1002,
    ExplosiveMushroom = 1003,
    BoundHeart = 1004,
    BlackLight = 1005,
    ThumbsUp = 1006,
    HoneyComb = 1007,
    SwordConviction = 1008,
    WindClock = 1009,
    Hoarfrost = 1010,
    WindCharge = 1011,
    WindHammer = 1012,
    ImpactBombStack = 1013,
    HeavyGreatswordCharge = 1014,
    SnowyMountain = 1015,
    GravityCollapse = 1016,
    IllusionBracelet = 1017,
    ContinuousCharge = 1018,
    Spark = 1019,
    ChampionActivate = 1020,
    Champion = 1021,
    JugglingKnife = 1022,
    BarrierPiece = 1023,
    SlimeKingSplash = 1024,
    SlimeKingCrown = 1025,
    AncientMechanicalArm = 1026,
    /// <summary>
    /// The last effect, one below Total. An effect added after it takes 1028, and Total must then
    /// move to 1029.
    /// </summary>
    WillOfGuardian = 1027,

    /// <summary>Ends the list; never an effect.</summary>
    Total = 1028,
}
