/// <summary>What somebody gets by mail each day, as long as he is a member.</summary>
public sealed class DailyLetter
{
    /// <summary>Each day's letter begins with it. By it the game knows who writes.</summary>
    public string id = "";

    public List<MailText> texts = [];
    public List<Gift> gifts = [];

    /// <summary>How long each lies there.</summary>
    public int days = 7;
}
