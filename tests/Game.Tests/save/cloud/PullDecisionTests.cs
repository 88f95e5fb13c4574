/*
 * Checks which decision PullFacts.Decide() reaches from ten yes-or-no facts. A row's words become
 * the flags through the local function Is, and the result is compared with the row's second value.
 */
using Xunit;

/// <summary>
/// Rows that differ by one word show which fact tips the decision: "answer text run" gives Skip,
/// but with "newer", "forced" or "preferred" added it gives Merge.
/// </summary>
public sealed class PullDecisionTests
{
    /// <summary>The words name the facts that are true. All others are false.</summary>
    [Theory]
    [InlineData("stranger answer text", PullDecision.Merge)]
    [InlineData("stranger", PullDecision.Wait)]
    [InlineData("stranger forced", PullDecision.Wait)]
    [InlineData("stranger answer progress forced", PullDecision.TakeProgress)]
    [InlineData("stranger answer forced", PullDecision.Refuse)]
    [InlineData("stranger answer run link", PullDecision.BeginAnew)]
    [InlineData("answer text link", PullDecision.KeepLinked)]
    [InlineData("answer text link forced", PullDecision.Merge)]
    [InlineData("answer text", PullDecision.Merge)]
    [InlineData("answer text run", PullDecision.Skip)]
    [InlineData("answer text ended", PullDecision.Skip)]
    [InlineData("answer text run newer", PullDecision.Merge)]
    [InlineData("answer text run forced", PullDecision.Merge)]
    [InlineData("answer text run preferred", PullDecision.Merge)]
    [InlineData("answer progress forced", PullDecision.TakeProgress)]
    [InlineData("answer forced", PullDecision.Refuse)]
    [InlineData("answer progress", PullDecision.Keep)]
    [InlineData("forced", PullDecision.Keep)]
    [InlineData("run", PullDecision.Keep)]
    public void Each_answer_has_one_consequence(string known, PullDecision expected)
    {
        // For "answer text link" only HasAnswer, HasText and IsFirstOfLink are true, and
        // KeepLinked is expected.
        Assert.Equal(
            expected,
            new PullFacts(
                IsNotHis: Is("stranger"),
                HasAnswer: Is("answer"),
                HasText: Is("text"),
                HasProgress: Is("progress"),
                IsForced: Is("forced"),
                HasRun: Is("run"),
                HasEndedHere: Is("ended"),
                HasNewerRun: Is("newer"),
                PrefersCopy: Is("preferred"),
                IsFirstOfLink: Is("link")
            ).Decide()
        );

        // Compares whole words, case included. A misspelt word in a row raises no error here; its
        // fact just stays false.
        bool Is(string word) => known.Split(' ').Contains(word);
    }
}
