using OutGame.Backend;

/// <summary>Names for others who build on this game. What they call stands in <see cref="ServerSnapshot"/>.</summary>
public partial class GameCloudSaveAdapter
{
    /// <inheritdoc cref="ServerSnapshot.FetchAsync"/>
    public static Task<SaveSnapshotResponse?> TryFirebaseGetSnapshotResponseAsync() => ServerSnapshot.FetchAsync();

    /// <inheritdoc cref="ServerSnapshot.Apply"/>
    public static void ApplyFirebaseSnapshotServerFields(
        SaveSnapshotResponse? answer,
        bool applyHighestNormalStageCleared,
        string? reconcileOwnerUid
    ) => ServerSnapshot.Apply(answer, applyHighestNormalStageCleared, reconcileOwnerUid);
}
