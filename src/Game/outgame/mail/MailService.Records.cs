public static partial class MailService
{
    /// <summary>A letter. Each caller gets its own copy, and may mark it as claimed.</summary>
    public sealed class MailItem
    {
        public string id = "";

        /// <summary>
        /// The subject, and likewise the body, is either the key of a text, the text itself, or JSON with the text in
        /// several languages.
        /// </summary>
        public string subject = "";
        public string body = "";

        /// <summary>The language of subject and body. Empty when the server doesn't say.</summary>
        public string language = "";
        public bool claimed;

        /// <summary>In seconds since 1970, like the other two times.</summary>
        public long createdAt;
        public long claimedAt;

        /// <summary>0 if the letter never expires.</summary>
        public long expiresAt;

        /// <summary>If this letter was sent to all players, the id that it has in common with theirs.</summary>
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

    /// <summary>A gift in a letter.</summary>
    public sealed class MailAttachment
    {
        /// <summary>The server's name of the item.</summary>
        public string type = "";
        public int amount;
    }

    public sealed class ClaimResponse
    {
        public bool ok;
        public string mailId = "";

        /// <summary>How many the player was given of each item, by the server's names.</summary>
        public Dictionary<string, int> rewards = [];

        /// <summary>Why the gifts weren't paid; null if they were.</summary>
        public string? reason;
    }
}
