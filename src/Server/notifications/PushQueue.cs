namespace Server;

/// <summary>
/// Messages for a player's devices. A server can't call a desktop computer, so each device asks every half a minute,
/// and says which message it has received last: if an answer was lost, its messages are sent again.
/// </summary>
sealed class PushQueue
{
    public const string NoticeChanged = "notice_changed";

    const int MostWaiting = 50,
        MostDevices = 8,
        LongestDevice = 64;
    const string NewMail = "new_mail";

    /// <summary>The number of the newest message.</summary>
    public long last;
    public List<WaitingPush> waiting = [];

    /// <summary>The last message that each device has received.</summary>
    public Dictionary<string, long> heard = [];

    /// <summary>
    /// The editions that were last reported, by the type of their message. See <see cref="Editions"/>.
    /// </summary>
    public Dictionary<string, string> editions = [];

    public static void TellOfLetter(Account account, string mail) => account.Get<PushQueue>().Tell(NewMail, mail);

    [Function("pushReceive")]
    static PushReceiveResponse Receive(Account account, PushReceiveRequest asked)
    {
        if (asked.deviceId.Length is 0 or > LongestDevice)
            throw new RefusedException("INVALID_ARGUMENT", "Which device is it?");
        PushQueue own = account.Get<PushQueue>();
        long heard = own.Hear(asked);
        foreach ((string type, string edition) in Editions.Now(account))
            own.Compare(type, edition);
        // Letters that were claimed on another device or have expired are no longer news.
        own.waiting.RemoveAll(push => push.type == NewMail && !Mailbox.IsUnread(account, push.about));
        string? language = asked
            .topics.Find(static topic => topic.StartsWith("lang_", StringComparison.Ordinal) && topic != "lang_any")
            ?["lang_".Length..].Replace('_', '-');
        return new()
        {
            messages =
            [
                .. own
                    .waiting.Where(push => push.id > heard)
                    .Select(push => new PushMessage { id = push.id, data = Write(account, push, language) }),
            ],
        };
    }

    /// <summary>
    /// Notes which messages a device has received, and returns the last one. A new device counts as up to date, since
    /// it has just read everything at its start.
    /// </summary>
    long Hear(PushReceiveRequest asked)
    {
        long before = heard.GetValueOrDefault(asked.deviceId, last);
        // The device may know a higher number than there is, if an older copy of the database had to be used.
        heard[asked.deviceId] = asked.lastId <= last ? Math.Max(before, asked.lastId) : before;
        // The device that has been away for the longest time is forgotten.
        if (heard.Count > MostDevices)
            heard.Remove(heard.Where(device => device.Key != asked.deviceId).MinBy(static device => device.Value).Key);
        waiting.RemoveAll(push => push.id <= heard.Values.Min());
        return heard[asked.deviceId];
    }

    void Compare(string type, string edition)
    {
        string? before = editions.GetValueOrDefault(type);
        if (before == edition)
            return;
        editions[type] = edition;
        // The first edition isn't a change.
        if (before is null)
            return;
        // One message is enough for several changes.
        waiting.RemoveAll(push => push.type == type);
        // An edition of the announcements ends with the names of today's, so a new name is the new announcement.
        string about =
            type == NoticeChanged ? edition.Split(' ')[1..].Except(before.Split(' ')).FirstOrDefault("") : "";
        Tell(type, about);
    }

    void Tell(string type, string about)
    {
        last++;
        waiting.Add(
            new()
            {
                id = last,
                type = type,
                about = about,
            }
        );
        if (waiting.Count > MostWaiting)
            waiting.RemoveAt(0);
    }

    static Dictionary<string, string> Write(Account account, WaitingPush push, string? language)
    {
        var data = new Dictionary<string, string> { ["eventId"] = $"{push.type}-{push.id}", ["type"] = push.type };
        if (language is null)
            return data;
        (string Title, string Text)? words = push.type switch
        {
            NewMail => Mailbox.WordsOf(account, push.about, language),
            NoticeChanged => Notices.WordsOf(account, push.about, language),
            _ => null,
        };
        if (words is { } told)
        {
            data["title"] = told.Title;
            data["text"] = told.Text;
        }
        return data;
    }
}

sealed class WaitingPush
{
    public long id;
    public string type = "";

    /// <summary>The id of the letter or announcement; empty for other messages.</summary>
    public string about = "";
}
