/// <summary>Something that was taken out of a mail.</summary>
public sealed class MailGrantedRewardDto
{
    public string itemId = "";
    public int count;

    /// <summary>Where it was put, as <see cref="AccountItem.Channel"/> calls it.</summary>
    public string channel = "";

    /// <summary>How many there are now; -1 when the answer doesn't say.</summary>
    public int finalCount = -1;
}
