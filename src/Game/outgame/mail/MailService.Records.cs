public static partial class MailService
{
    /// <summary>A letter. Each caller has copies of his own and may mark them as claimed.</summary>
    public sealed class MailItem
    {
        public string id = "";

        /// <summary>A key, a text, or texts in several languages as JSON; so is the body.</summary>
        public string subject = "";
        public string body = "";

        /// <summary>The language of subject and body. Empty when the server doesn't say.</summary>
        public string language = "";
        public bool claimed;

        /// <summary>In seconds since 1970, like the other two moments.</summary>
        public long createdAt;
        public long claimedAt;

        /// <summary>When the letter is lost; 0 for never.</summary>
        public long expiresAt;

        /// <summary>The name of the letter to everybody, if this is a copy of one.</summary>
        public string? templateId;
        public List<MailTranslation> translations = [];
        public List<MailAttachment> attachments = [];

        public MailItem Copy() => (MailItem)MemberwiseClone();
    }

    public sealed class MailTranslation
    {
        public string lang = "";
        public string subject = "";
        public string body = "";
    }

    /// <summary>Something that a letter holds.</summary>
    public sealed class MailAttachment
    {
        /// <summary>The server's name for the thing.</summary>
        public string type = "";
        public int amount;
    }

    public sealed class ClaimResponse
    {
        public bool ok;
        public string mailId = "";

        /// <summary>The amounts that were given, by the server's names of the things.</summary>
        public Dictionary<string, int> rewards = [];

        /// <summary>Why the letter wasn't paid; null when it was.</summary>
        public string? reason;
    }
}
