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
}
