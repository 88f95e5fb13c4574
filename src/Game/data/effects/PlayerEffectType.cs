/// <summary>The effects around heroes.</summary>
public enum PlayerEffectType
{
    PlayerJump = 1001,
    GetBlessing = 1002,
    FireWall = 1003,
    GetItem = 1004,
    Heal = 1005,
    PerfectGuard = 1006,
    KarmaSmoke = 1007,
    Resurrection = 1008,
    BlessingAppear = 1009,
    Miss = 1010,

    /// <summary>Ends the list; never an effect.</summary>
    Total = 1011,
}
