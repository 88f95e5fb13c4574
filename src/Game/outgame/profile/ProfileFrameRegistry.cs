using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The frames around players' heads: how they look, and which the player may wear. They are listed in
/// `content/profile/frames`.
/// </summary>
public static class ProfileFrameRegistry
{
    const string First = "default";
    const string BorderBlockade2026Season1KarmaFrameId = "frame_border_blockade_karma_2026_s1",
        BorderBlockade2026Season1OblivionFrameId = "frame_border_blockade_oblivion_2026_s1";
    const int LastRank = AchievementRanks.Last + 1;

    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>The frames in the order in which they are shown. Those of seasons to come are left out.</summary>
    public static IReadOnlyList<FrameDisplayInfo> GetFrameDisplayInfos()
    {
        int season = Game.Of<Content>().Get<RaidRules>(RaidRules.ResourceName).At(DailyResetPolicy.NowUtcMs)?.Number
            ?? 1;
        return
        [
            .. Game.Of<Content>()
                .All<ProfileFrameEntry>()
                .Where(frame => frame.seasonNumber <= season || IsUnlocked(frame))
                .Select(static frame => new FrameDisplayInfo(
                    frame.Name,
                    frame.sprite,
                    IsUnlocked(frame),
                    TextOf(frame)
                )),
        ];
    }

    public static bool TryGetSprite(string? frameId, [NotNullWhen(true)] out Picture? sprite) =>
        (sprite = Find(frameId)?.sprite) is not null;

    /// <summary>The picture of a frame that only the server gives, whether this player owns it or not.</summary>
    public static bool TryGetServerOwnedSprite(string frameId, [NotNullWhen(true)] out Picture? sprite) =>
        (sprite = Find(frameId) is { unlockRule: ProfileFrameUnlockRule.ServerOwned } frame ? frame.sprite : null)
            is not null;

    /// <summary>The frame in place of one that isn't known here.</summary>
    public static Picture GetFallbackSprite() => Game.Of<Content>().Get<ProfileFrameEntry>(First).sprite;

    public static bool IsUnlocked(string frameId) => Find(frameId) is { } frame && IsUnlocked(frame);

    /// <summary>Tells how a frame is won. Empty for an unknown one.</summary>
    public static string GetUnlockConditionText(string frameId) => Find(frameId) is { } frame ? TextOf(frame) : "";

    /// <summary>
    /// Whether a frame shows how high its owner stood in a season of the raid. Of the first season only two frames
    /// count, of later ones all.
    /// </summary>
    public static bool IsBorderBlockadeRankingFrame(string frameId) =>
        frameId is BorderBlockade2026Season1KarmaFrameId or BorderBlockade2026Season1OblivionFrameId
        || Find(frameId) is { unlockRule: ProfileFrameUnlockRule.ServerOwned, seasonNumber: > 1 };

    public static void SetOwnedServerFrameIds(IEnumerable<string> ids) => Game.Own<Owned>().Ids = [.. ids];

    public static void ClearOwnedServerFrameIds() => Game.Own<Owned>().Ids = [];

    static ProfileFrameEntry? Find(string? frameId) =>
        frameId is null ? null : Game.Of<Content>().Find<ProfileFrameEntry>(frameId);

    static string TextOf(ProfileFrameEntry frame) =>
        frame.seasonNumber >= 0
            ? Game.Of<Texts>().Format(frame.unlockConditionLocKey.Name, frame.seasonNumber)
            : Game.Of<Texts>().Get(frame.unlockConditionLocKey.Name);

    static bool IsUnlocked(ProfileFrameEntry frame) =>
        frame.unlockRule switch
        {
            ProfileFrameUnlockRule.AlwaysUnlocked => true,
            ProfileFrameUnlockRule.AdRemovalActive => ShopManager.Instance.Members.Has(Membership.AdRemoval),
            ProfileFrameUnlockRule.TranscendentGroup => AchievementNameplateRules.GetRankNumberFromScore(
                Server.achievementScore
            ) >= LastRank,
            ProfileFrameUnlockRule.ClassicChallengeStage15 => Server.highestClassicChallengeCleared
                >= ChallengeRules.Levels,
            ProfileFrameUnlockRule.ServerOwned => Game.Own<Owned>().Ids.Contains(frame.Name),
        };

    public sealed record FrameDisplayInfo(string FrameId, Picture Sprite, bool IsUnlocked, string UnlockConditionText);

    /// <summary>Frames that the server has given.</summary>
    sealed class Owned
    {
        public HashSet<string> Ids { get; set; } = [];
    }
}
