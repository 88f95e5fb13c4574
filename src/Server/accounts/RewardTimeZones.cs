namespace Server;

/// <summary>Tells in which time zone a player lives, and lets him move.</summary>
static class RewardTimeZones
{
    [Function("accountRewardTimeZoneGet")]
    static RewardTimeZoneStatusResponse Get(Account account) => account.Get<RewardTimeZone>().ToResponse(account.Now);

    [Function("accountRewardTimeZoneRequestChange")]
    static RewardTimeZoneStatusResponse Change(Account account, RewardTimeZoneRequestChangeRequest asked)
    {
        RewardTimeZone zone = account.Get<RewardTimeZone>();
        return zone.ToResponse(account.Now, zone.TryChange(asked.candidateTimeZone, account.Now));
    }
}
