using Server;

/// <summary>
/// What the server reads, with the welcome as its only letter to everybody: those that come and go would change what a
/// player has in each test.
/// </summary>
public static class SteadyContent
{
    public static Content Read()
    {
        Content content = ServerContent.Read();
        foreach (MailOffer letter in content.All<MailOffer>())
            letter.isForAll &= letter.Name == "welcome";
        return content;
    }

    /// <summary>The same with other gifts in the welcome, for tests of what they buy.</summary>
    public static Content Read(List<Gift> welcome)
    {
        Content content = Read();
        content.All<MailOffer>().Single(static letter => letter.isForAll).gifts = welcome;
        return content;
    }
}
