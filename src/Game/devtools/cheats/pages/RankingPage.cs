/*
 * Asks the server for this account's place on several leaderboards and shows each answer as one
 * line of text. Write draws the lines last received and starts the request; the request gathers
 * new lines in the background and swaps them in when it ends. _isAsking ties the two together, as
 * it changes the button and keeps a second request from starting.
 */
using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>Shows where the server ranks this account, and on which of its boards.</summary>
public sealed class RankingPage : CheatPage
{
    const int PlayersAround = 10;

    /// <summary>Separate from the service of the ranking popup, whose board and answers stay as they are.</summary>
    LeaderboardService? _boards;
    IReadOnlyList<string> _lines = [];
    bool _isAsking;

    public override CheatCategory Category => CheatCategory.Ranking;

    public override void Write(CheatPanel panel)
    {
        panel.Title("cheat.ranking");
        panel.Note("cheat.ranking.about");
        // The button stands before the test of _isAsking, so it is drawn during a request too; a
        // press at that time is dropped.
        if (panel.Button(_isAsking ? "cheat.ranking.asking" : "cheat.ranking.ask") && !_isAsking)
            RefreshRankingDiagnosticCheatAsync().Watch("asking how the account is ranked");
        if (panel.Button("cheat.ranking.open"))
        {
            panel.Close();
            PopupCanvasManager.Instance.OpenRankingPopup();
        }
        if (_lines.Count == 0)
            panel.Note("cheat.ranking.none");
        foreach (string line in _lines)
            panel.Note("cheat.name", line);
    }

    async Task RefreshRankingDiagnosticCheatAsync()
    {
        // Set before the first await, so the very next pass already sees the request.
        _isAsking = true;
        LeaderboardService boards = _boards ??= new();
        // A list of its own, put into the field only in the finally block. Until then the page
        // shows the old lines, and after a failure it shows those gathered so far.
        List<string> lines = [];
        try
        {
            // The first question goes out without a requested view. Its answer also tells whether
            // this account may see the global board, which is asked for only then.
            boards.SetRequestedViewMode(null);
            var own = await Ask(LeaderboardService.CategoryCombatPower, "cheat.ranking.power");
            if (own.canViewGlobal)
            {
                boards.SetRequestedViewMode(LeaderboardService.GlobalView);
                await Ask(LeaderboardService.CategoryCombatPower, "cheat.ranking.global");
            }
            await Ask(LeaderboardService.CategoryBorderBlockade, "cheat.ranking.border");
        }
        finally
        {
            (_lines, _isAsking) = (lines, false);
        }

        async Task<LeaderboardGetResponse> Ask(string board, string label)
        {
            string name = Game.Of<Texts>().Get(label);
            ServerAnswer<LeaderboardGetResponse> answer = await BackendClient.Ask(
                boards.GetAsync(board, seasonId: null, forceRefresh: true, PlayersAround, Lifetime)
            );
            // A missing answer is replaced by an empty one, so the caller gets an object and the
            // board still gets its line.
            LeaderboardGetResponse told = answer.Said ?? new();
            lines.Add(FormatRankingDiagnosticLine(name, told));
            return told;
        }
    }

    static string FormatRankingDiagnosticLine(string label, LeaderboardGetResponse answer)
    {
        const string None = "-";
        Texts texts = Game.Of<Texts>();
        if (!answer.ok)
            return texts.Format("cheat.ranking.silent", label);
        // Ranks count from 1; a 0 or less is shown as having no rank.
        string rank =
            answer.myRank >= 1 ? texts.Format("cheat.ranking.rank", answer.myRank) : texts.Get("cheat.ranking.no_rank");
        // The server's own score text is preferred. If it is empty, the primary score is written
        // as a plain number, and without an entry there is a dash.
        string score = answer.myEntry is not { } own
            ? None
            : Or(own.scoreText, own.scorePrimary.ToString(CultureInfo.InvariantCulture));
        // The board falls back in two steps: an empty board id gives way to the season id, and if
        // that is empty too, to the text for no board.
        return texts.Format(
            "cheat.ranking.line",
            label,
            rank,
            score,
            Or(answer.poolType, "legacy"),
            Or(answer.cohortId, None),
            Or(answer.boardId, Or(answer.seasonId, texts.Get("cheat.ranking.no_board"))),
            Or(answer.viewMode, "default"),
            Or(answer.resultState, None)
        );
    }

    /// <summary>
    /// Tests for length only, so text must not be null.
    /// </summary>
    static string Or(string text, string otherwise) => text.Length > 0 ? text : otherwise;
}
