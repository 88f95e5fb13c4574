using Engine;
using OutGame.Backend;

/// <summary>
/// Tells the server how far the player has come, for his other devices. The server takes the milestone of the upgrades,
/// the package and the best floors; the levels of the modes it counts itself. If a message gets lost, the next one has
/// the same numbers.
/// </summary>
public static class ToldProgress
{
    public static void Tell() =>
        TellAsync(SaveLoadDataManager.Instance.Server).Watch("telling how far the player came");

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
