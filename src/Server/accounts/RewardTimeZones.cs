/*
 * Answers the game's time zone requests from the account's stored state, which Of first brings up
 * to date, so a due change already counts.
 */
namespace Server;

/// <summary>Lets the game read and change the player's time zone.</summary>
static class RewardTimeZones
{
    [Function("accountRewardTimeZoneGet")]
    static RewardTimeZoneStatusResponse Get(Account account) => Of(account).ToResponse(account.Now);

    [Function("accountRewardTimeZoneRequestChange")]
    static RewardTimeZoneStatusResponse Change(Account account, RewardTimeZoneRequestChangeRequest asked)
    {
        RewardTimeZone zone = Of(account);
        // The argument runs before ToResponse reads the fields, so the answer shows the new
        // pending zone, or ok false during the cooldown.
        return zone.ToResponse(account.Now, zone.TryChange(asked.candidateTimeZone, account.Now));
    }

    static RewardTimeZone Of(Account account)
    {
        RewardTimeZone zone = account.Get<RewardTimeZone>();
        zone.Settle(account.Now);
        return zone;
    }
}
