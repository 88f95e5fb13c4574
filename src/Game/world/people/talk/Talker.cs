using Engine;

/// <summary>Chooses among the lines of a person, and remembers in the save what the player has heard.</summary>
public sealed class Talker(PersonTalk talk)
{
    /// <summary>What was said last; null before the first word.</summary>
    public SpokenLine? Newest { get; private set; }

    MetPersonSave Met
    {
        get
        {
            Dictionary<string, MetPersonSave> all = SaveLoadDataManager.Instance.Local.metPeople;
            if (!all.TryGetValue(talk.Name, out MetPersonSave? met))
                all[talk.Name] = met = new();
            return met;
        }
    }

    /// <summary>The player has come.</summary>
    public Func<string> Greet()
    {
        Func<string> words = Say(talk.greetings);
        Met.visits++;
        Met.lastDay = Guest.Today;
        return words;
    }

    /// <summary>Gives the words in the player's language, also after he has changed it.</summary>
    /// <param name="lines">Some of this person's.</param>
    public Func<string> Say(List<SpokenLine> lines)
    {
        MetPersonSave met = Met;
        var guest = new Guest(met);
        // What was never heard has the place -1 there.
        SpokenLine line = lines.Where(one => one.Fits(guest)).MinBy(one => met.heard.IndexOf(one.text.Name))
            ?? throw new InvalidOperationException($"{talk} has nothing to say.");
        met.heard.Remove(line.text.Name);
        met.heard.Add(line.text.Name);
        Newest = line;
        Texts texts = Game.Of<Texts>();
        TextRecord? boss = line.NamesBoss ? Guest.Boss : null;
        return () => boss is null ? texts.Of(line.text) : Texts.FillOrKeep(texts.Of(line.text), texts.Of(boss));
    }
}
