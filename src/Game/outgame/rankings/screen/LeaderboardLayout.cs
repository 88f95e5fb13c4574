using System.Collections;
using System.Globalization;
using Engine;

/// <summary>
/// Shows one answer: the first three players on their steps, those around this player below, and his own place always
/// in sight.
/// </summary>
public sealed class LeaderboardLayout : Component
{
    const int TopFixedRankCount = LeaderboardService.TopPodiumCount,
        MinScrollRank = TopFixedRankCount + 1,
        OutOfTopDisplayThreshold = 100;

    /// <summary>The steps of the first, the second and the third.</summary>
    public required LeaderboardEntrySlotUI[] topRanks;
    public required Rows entries;
    public required LeaderboardEntrySlotUI mySlot;
    public required Box myNotRankedRoot,
        emptyStateRoot,
        body;
    public required Text emptyStateText;
    public int neighborRadius = LeaderboardService.DefaultContextRadius;
    public float rowHeight = 118,
        ellipsisHeight = 48,
        glideSeconds = 0.3f;

    List<ScrollRow> _rows = [];

    /// <summary>The player's row. The first three stand above the list and have none.</summary>
    int? _mine;
    Routine? _gliding;

    static ProfileMineDto? Me => UserProfileService.Instance.Current;

    /// <summary>Which places the list covers.</summary>
    public static void ComputeScrollRankWindow(
        int myRank,
        int radius,
        out int scrollStart,
        out int scrollEnd,
        out bool showEllipsisAfterTopThree
    )
    {
        int around = Math.Max(1, radius);
        scrollStart = myRank < 1 ? MinScrollRank : Math.Max(MinScrollRank, myRank - around);
        scrollEnd = myRank < 1 ? MinScrollRank + 2 * around : myRank + around;
        showEllipsisAfterTopThree = scrollStart > MinScrollRank;
    }

    /// <param name="preserveScroll">Otherwise the list glides to the player.</param>
    public void ApplyEntries(LeaderboardGetResponse response, string category, bool preserveScroll)
    {
        int rank = RankOf(response);
        // Written into the answer, which others read later.
        if (rank >= 1)
        {
            response.myRank = rank;
            if (response.myEntry is { rank: < 1 } own)
                own.rank = rank;
        }
        string? name = NameOf(response);
        ShowSteps(response.entries, category, name, rank);
        ShowList(response, category, name, rank);
        ShowEmptyState(response.entries.Count == 0 && _rows.Count == 0 ? "leaderboard_empty" : null);
        ShowMine(response, category, name, rank);
        body.Object.IsOn = true;
        if (preserveScroll)
            return;
        _gliding?.Stop();
        if (IsActive)
            _gliding = Run(Co_GlideToPlayer());
        // A list that is still to appear goes there when it does.
        else
            entries.GoTo(_mine ?? 0);
    }

    /// <summary>Empties all but the tabs.</summary>
    public void Clear()
    {
        _gliding?.Stop();
        _rows = [];
        _mine = null;
        entries.Show(_rows, static (LeaderboardEntrySlotUI slot, ScrollRow row) => { });
        foreach (LeaderboardEntrySlotUI slot in topRanks)
            slot.Object.IsOn = false;
        mySlot.Object.IsOn = false;
        myNotRankedRoot.Object.IsOn = false;
    }

    /// <param name="message">A key; null for none.</param>
    public void ShowEmptyState(string? message)
    {
        emptyStateRoot.Object.IsOn = message is not null;
        if (message is not null)
            emptyStateText.Show(message);
    }

    protected override void Created() =>
        entries.HeightOf = row => _rows[row].Entry is null ? ellipsisHeight : rowHeight;

    static int RankOf(LeaderboardGetResponse response)
    {
        if (response.myRank >= 1)
            return response.myRank;
        if (response.myEntry is { rank: >= 1 } mine)
            return mine.rank;
        return response.contextEntries.Find(static entry => entry is { isMe: true, rank: >= 1 })?.rank ?? 0;
    }

    static string? NameOf(LeaderboardGetResponse response) =>
        (
            (string?[])
                [
                    Me?.displayName,
                    response.myEntry?.displayName,
                    response.contextEntries.Find(static entry => entry.isMe)?.displayName,
                    response.entries.Find(static entry => entry.isMe)?.displayName,
                ]
        ).FirstOrDefault(static name => !string.IsNullOrEmpty(name));

    /// <summary>Gives the player's own entry his present name and look, whatever the board remembers.</summary>
    static LeaderboardEntryDto Prepare(LeaderboardEntryDto entry, bool isMine, string? name, string category)
    {
        if (isMine)
        {
            if (name is not null)
                entry.displayName = name;
            if (Me is { avatarId.Length: > 0 } dressed)
                entry.avatarId = dressed.avatarId;
            if (Me is { frameId.Length: > 0 } framed)
                entry.frameId = framed.frameId;
        }
        if (category is LeaderboardService.CategoryCombatPower or LeaderboardService.CategoryAchievementScore)
            entry.scoreText = entry.scorePrimary.ToString("N0", CultureInfo.InvariantCulture);
        else if (category == LeaderboardService.CategoryChallengeMode && entry.scorePrimary > 0)
            entry.scoreText = Game.Of<Texts>()
                .Format("modes.level_and_floor", entry.scorePrimary, entry.scoreSecondary);
        return entry;
    }

    void ShowSteps(List<LeaderboardEntryDto> first, string category, string? name, int rank)
    {
        for (int i = 0; i < TopFixedRankCount; i++)
        {
            bool isThere = i < first.Count;
            topRanks[i].Object.IsOn = isThere;
            if (!isThere)
                continue;
            bool isMine = first[i].isMe || rank == i + 1;
            topRanks[i].Setup(Prepare(first[i], isMine, name, category), isMine, i + 1);
        }
    }

    void ShowList(LeaderboardGetResponse response, string category, string? name, int rank)
    {
        _rows = RowsOf(response, rank);
        _mine = null;
        for (int i = 0; i < _rows.Count; i++)
        {
            if (_rows[i].Entry is not { } entry)
                continue;
            bool isMine = IsMine(_rows[i]);
            Prepare(entry, isMine, name, category);
            if (isMine)
                _mine = i;
        }
        entries.Show(_rows, (LeaderboardEntrySlotUI slot, ScrollRow row) =>
        {
            if (row.Entry is null)
                slot.ShowEllipsis();
            else
                slot.Setup(row.Entry, IsMine(row), row.Rank);
        });

        // Rows have ranks from 1 on, so an unknown rank (0) fits none.
        bool IsMine(ScrollRow row) => row.Entry is { isMe: true } || row.Rank == rank;
    }

    List<ScrollRow> RowsOf(LeaderboardGetResponse response, int rank)
    {
        ComputeScrollRankWindow(rank, neighborRadius, out int start, out int end, out bool hasGap);
        List<ScrollRow> rows = [];
        if (response.contextEntries.Count > 0)
        {
            if (response.contextEllipsis || hasGap)
                rows.Add(default);
            rows.AddRange(
                response
                    .contextEntries.Where(static entry => entry.rank > TopFixedRankCount)
                    .Select(static entry => new ScrollRow(entry.rank, entry))
            );
        }
        else if (rank > TopFixedRankCount)
        {
            if (hasGap)
                rows.Add(default);
            if (response.myEntry is { } own)
                rows.Add(new(rank, own));
        }
        else
            for (int place = start; place <= Math.Min(end, response.entries.Count); place++)
                rows.Add(new(place, response.entries[place - 1]));
        return rows;
    }

    void ShowMine(LeaderboardGetResponse response, string category, string? name, int rank)
    {
        LeaderboardEntryDto? own = response.myEntry
            ?? new()
            {
                avatarId = "default",
                frameId = "default",
                isMe = true,
            };
        // If the board tells no score, this device knows it.
        if (own.scorePrimary < 1 && RankedScores.Current(category) is var (first, second, _))
        {
            own.scorePrimary = first;
            own.scoreSecondary = second;
        }
        if (
            response.myEntry is null
            && own.scorePrimary < 1
            && category is not (LeaderboardService.CategoryCombatPower or LeaderboardService.CategoryAchievementScore)
        )
            own = null;
        mySlot.Object.IsOn = own is not null;
        myNotRankedRoot.Object.IsOn = own is null;
        if (own is null)
            return;
        Prepare(own, isMine: true, name, category);
        int toldRank = response.myEntry is null ? 0 : rank;
        if (toldRank is >= 1 and <= OutOfTopDisplayThreshold)
            mySlot.Setup(own, isMine: true, toldRank);
        else
            mySlot.SetupAsMyOutOfTop(own, Game.Of<Texts>().Get("leaderboard_out_of_top"), toldRank);
    }

    /// <summary>The list has its final height only after it was laid out twice, one picture apart.</summary>
    IEnumerator Co_GlideToPlayer()
    {
        yield return Wait.Shown;
        yield return Wait.Shown;
        entries.GoTo(_mine ?? 0, glideSeconds);
    }

    /// <summary>One line of the list.</summary>
    /// <param name="Entry">Null for the dots that stand for those who were left out.</param>
    readonly record struct ScrollRow(int Rank, LeaderboardEntryDto? Entry);
}
