namespace Server;

/// <summary>
/// Songs of the moon festival: who may play them, and their rewards. The score doesn't matter. A song is paid by the
/// time it was played, which the device reports but which can't be longer than the time since its begin.
/// </summary>
static class FestivalSongs
{
    public static void CheckIsOpen(Account account, EventRound round, MoonFestivalStart wish)
    {
        if (
            round.Event.songsADay <= 0
            || Find(account, wish.songId) is not { } song
            || wish.difficulty is < 1 or > SongReward.Difficulties
        )
            throw new RefusedException("INVALID_ARGUMENT", "There is no such song.");
        if (!account.IsDeveloper && Campaign.HighestNormal(account, song.chapterId) < song.stageIndex)
            throw new RefusedException("FAILED_PRECONDITION", "This song isn't open yet.");
    }

    /// <returns>How many coins were paid.</returns>
    public static int Pay(Account account, EventRound round, EventRun run, GenericEventRequest asked)
    {
        if (Find(account, run.song) is not { } song)
            return 0;
        double played = Math.Min(
            account.LongestSince(run.begunAt, run.begunOn) / 1000.0,
            asked.moonFestivalResult?.elapsed ?? 0
        );
        int earned = asked.reason switch
        {
            EventRunEnd.Completed => played >= song.Seconds ? SongReward.Full(run.difficulty) : 0,
            EventRunEnd.Defeated => SongReward.ForPart(played / song.Seconds),
            _ => 0,
        };
        EventRuns runs = account.Get<EventRuns>();
        return run.Pay(account, round, earned, (day, left) =>
        {
            int paid = Math.Clamp(round.Event.songsADay - runs.SongsOn(account, day), 0, left);
            if (paid == 0)
                return 0;
            runs.PaySong(account, day, paid);
            Rewards.Give(account, new() { item = round.Event.currency, count = paid });
            return paid;
        });
    }

    static FestivalSong? Find(Account account, string id) =>
        account
            .Content.All<FestivalSongList>()
            .SelectMany(static list => list.songs)
            .FirstOrDefault(song => song.songId == id);
}

/// <summary>The part of the songs that the server needs. The game reads more from the same file.</summary>
[Folder("festival")]
public sealed class FestivalSongList : ContentRecord, IChecked
{
    public List<FestivalSong> songs = [];

    public void Check(ContentCheck check)
    {
        foreach (FestivalSong song in songs)
            check.That(song.playbackEndSeconds > 0, song.playbackEndSeconds, name: nameof(songs));
    }
}

public sealed class FestivalSong
{
    public string songId = "",
        chapterId = "";
    public int stageIndex;
    public float playbackEndSeconds;

    /// <summary>Slightly less than the full length, because the device reports rounded times.</summary>
    internal double Seconds => playbackEndSeconds - 0.01;
}
