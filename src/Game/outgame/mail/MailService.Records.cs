public static partial class MailService
{
    /// <summary>A letter. Whoever has one may change it: it is his own copy.</summary>
    public sealed class MailItem
    {
        public string id = "";

        /// <summary>A key, a text, or texts in several languages as JSON; so is the body.</summary>
        public string subject = "";
        public string body = "";

        /// <summary>Of subject and body; empty when nobody has said.</summary>
        public string language = "";
        public bool claimed;

        /// <summary>In seconds since 1970, as the next two.</summary>
        public long createdAt;
        public long claimedAt;

        /// <summary>0 for never.</summary>
        public long expiresAt;

        /// <summary>Of the letter to everybody that this is a copy of.</summary>
        public string? templateId;
        public List<MailTranslation> translations = [];
        public List<MailAttachment> attachments = [];

        public MailItem Copy() =>
            new()
            {
                id = id,
                subject = subject,
                body = body,
                language = language,
                claimed = claimed,
                createdAt = createdAt,
                claimedAt = claimedAt,
                expiresAt = expiresAt,
                templateId = templateId,
                translations =
                [
                    .. translations.Select(static text => new MailTranslation
                    {
                        lang = text.lang,
                        subject = text.subject,
                        body = text.body,
                    }),
                ],
                attachments =
                [
                    .. attachments.Select(static gift => new MailAttachment { type = gift.type, amount = gift.amount }),
                ],
            };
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
        /// <summary>As the server calls it.</summary>
        public string type = "";
        public int amount;
    }

    public sealed class ClaimResponse
    {
        public bool ok;
        public string mailId = "";

        /// <summary>What was given, and how much.</summary>
        public Dictionary<string, int> rewards = [];

        /// <summary>Why not; null when it was paid.</summary>
        public string? reason;
    }
}
