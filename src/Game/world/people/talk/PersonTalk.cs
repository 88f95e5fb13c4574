using Engine;

/// <summary>
/// What somebody says whom the player meets hundreds of times. Of all lines that are true he hears the one that he
/// hasn't heard for longest; of several new ones, the first.
/// </summary>
[Folder("people/talk")]
public sealed class PersonTalk : ContentRecord, IChecked
{
    /// <summary>Said when he comes.</summary>
    public required List<SpokenLine> greetings;

    /// <summary>Said while he still looks at the goods.</summary>
    public required List<SpokenLine> browsing;

    /// <summary>Said when he has bought something.</summary>
    public List<SpokenLine> thanks = [];

    /// <summary>Said when other goods lie there.</summary>
    public List<SpokenLine> newGoods = [];

    /// <summary>Said when he can't pay for what he wants.</summary>
    public List<SpokenLine> refusals = [];

    /// <summary>Said when he can't pay for anything any more.</summary>
    public List<SpokenLine> farewells = [];

    public void Check(ContentCheck check)
    {
        foreach (SpokenLine line in greetings)
            if (line.NamesBoss && line.when.GetValueOrDefault(GuestFact.BossFalls).Least < 1)
                check.Mistake($"{line.text} names a boss, so it needs \"BossFalls\"", nameof(greetings));
        if (greetings.Count(static line => line.IsForAll) < 2)
            check.Mistake("a player of whom there is nothing to say would always hear the same", nameof(greetings));
        foreach (List<SpokenLine> lines in new[] { browsing, thanks, newGoods, refusals, farewells })
            if (lines is [var first, ..] && !lines.Exists(static line => line.IsForAll))
                check.Mistake($"none of the lines beside {first.text} is for everybody");
    }
}
