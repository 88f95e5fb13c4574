/*
 * Checks which consequence follows from the facts known when a save is pulled. Each row spells the
 * true facts as words, the test turns them into PullFacts, and Decide must return an object of the
 * expected type.
 */
using Xunit;

/// <summary>
/// Many rows differ by one word, which shows what outweighs what. With "answer text run" the copy
/// is skipped; "asked" makes that SkipCopyForNow, and "newer", "forced" or "preferred" makes it
/// MergeSaves.
/// </summary>
public sealed class PullDecisionTests
{
    /// <summary>The words name the facts that are true. All others are false.</summary>
    [Theory]
    [InlineData("stranger answer text", typeof(MergeSaves))]
    [InlineData("stranger", typeof(KeepStrangers))]
    [InlineData("stranger forced", typeof(KeepStrangers))]
    [InlineData("stranger answer progress forced", typeof(TakeProgress))]
    [InlineData("stranger answer forced", typeof(RefuseEmpty))]
    [InlineData("stranger answer run link", typeof(TakeProgress))]
    [InlineData("answer text link", typeof(KeepLinked))]
    [InlineData("answer text link forced", typeof(MergeSaves))]
    [InlineData("answer text", typeof(MergeSaves))]
    [InlineData("answer text run", typeof(SkipCopy))]
    [InlineData("answer text ended", typeof(SkipCopy))]
    [InlineData("answer text run ended-there", typeof(SkipCopyForNow))]
    [InlineData("answer text run asked", typeof(SkipCopyForNow))]
    [InlineData("answer text run newer", typeof(MergeSaves))]
    [InlineData("answer text run forced", typeof(MergeSaves))]
    [InlineData("answer text run preferred", typeof(MergeSaves))]
    [InlineData("answer progress forced", typeof(TakeProgress))]
    [InlineData("answer forced", typeof(RefuseEmpty))]
    [InlineData("answer progress", typeof(KeepSave))]
    [InlineData("forced", typeof(KeepSave))]
    [InlineData("run", typeof(KeepSave))]
    public void Each_answer_has_one_consequence(string known, Type expected)
    {
        // IsType wants exactly this type, so a derived one would fail.
        Assert.IsType(
            expected,
            new PullFacts(
                HasNothingOfHis: Is("stranger"),
                HasAnswer: Is("answer"),
                HasText: Is("text"),
                HasProgress: Is("progress"),
                IsForced: Is("forced"),
                HasRun: Is("run"),
                IsAsked: Is("asked"),
                HasEndedHere: Is("ended"),
                HasEndedThere: Is("ended-there"),
                HasNewerRun: Is("newer"),
                PrefersCopy: Is("preferred"),
                IsFirstOfLink: Is("link")
            ).Decide()
        );

        // Compares whole words, since "ended-there" contains "ended" and would otherwise set both
        // facts. A misspelt word in a row sets no fact and raises no error.
        bool Is(string word) => known.Split(' ').Contains(word);
    }
}
