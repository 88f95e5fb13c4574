/// <summary>What members get by mail each day.</summary>
public sealed class DailyLetter
{
    /// <summary>The id of each day's letter begins with this, so the game knows the sender by it.</summary>
    public string id = "";

    public List<MailText> texts = [];
    public List<Gift> gifts = [];

    /// <summary>How many days each letter stays in the mailbox.</summary>
    public int days = 7;
}
