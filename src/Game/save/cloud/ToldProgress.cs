/*
 * Copies progress counters and the best floor of each challenge from the loaded save's server data
 * into one request, and sends it without making the caller wait.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// Tells the server numbers that only this device counts, for the player's other devices. A message that gets lost is
/// made good by the next one.
/// </summary>
public static class ToldProgress
{
    /// <summary>
    /// The caller gets no task back, so it can neither await the sending nor learn how it ended;
    /// the task goes to Watch instead.
    /// </summary>
    public static void Tell() =>
        TellAsync(SaveLoadDataManager.Instance.Server).Watch("telling how far the player came");

    /// <summary>
    /// The request is filled before the first await, so it holds the values from the moment of the
    /// call. ConvertAll builds a new list, so floors added later don't get into it.
    /// </summary>
    static async Task TellAsync(ServerAuthorityData server)
    {
        await BackendClient.Ask(
            BackendClients.Save.MergeServerProgressAsync(
                new()
                {
                    goldenGhoulRewardLevel = server.goldenGhoulRewardLevel,
                    highestGoldenGhoulCleared = server.highestGoldenGhoulCleared,
                    classicChallengeLevel = server.classicChallengeLevel,
                    highestClassicChallengeCleared = server.highestClassicChallengeCleared,
                    stardustLevel = server.stardustLevel,
                    astraAcknowledgedMilestoneTotalLevel = server.astraAcknowledgedMilestoneTotalLevel,
                    epicEquipLimitedPackageEligible = server.epicEquipLimitedPackageEligible,
                    challengeBestFloors = server.challengeBestFloors.ConvertAll(
                        static best => new SaveSnapshotChallengeBestFloorEntry
                        {
                            challengeLevel = best.challengeLevel,
                            bestFloor1Based = best.bestFloor1Based,
                        }
                    ),
                },
                CancellationToken.None
            )
        );
    }
}
