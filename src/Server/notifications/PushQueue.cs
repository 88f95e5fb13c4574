namespace Server;

/// <summary>
/// What a player's devices are told without having asked for it. Nobody can ring at a desktop, so each asks every half
/// a minute, and says what it has got: a message whose answer was lost comes again.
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

    /// <summary>The last message that each device has got.</summary>
    public Dictionary<string, long> heard = [];

    /// <summary>The edition of each thing when it was told last, by the type of its message.</summary>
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
        // A letter that was read on another device, or that is over, is no news any more.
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

    /// <summary>A new device has read everything at its start.</summary>
    long Hear(PushReceiveRequest asked)
    {
        long before = heard.GetValueOrDefault(asked.deviceId, last);
        heard[asked.deviceId] = asked.lastId <= last ? Math.Max(before, asked.lastId) : before;
        // The device goes that has been away for longest.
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
        // The first edition that is looked at is no change.
        if (before is null)
            return;
        // Of several changes the last one says it all.
        waiting.RemoveAll(push => push.type == type);
        // Behind the mark of the notices stand the names of today's.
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

    /// <summary>The letter or the piece of news; empty for others.</summary>
    public string about = "";
}
