using System.Globalization;
using System.Text;
using System.Text.Json;
using Engine;

/// <summary>
/// Writes the charts of the festival's songs. The same seed gives the same charts. How they are written stands in
/// content/festival/README.md, and the game checks each chart when it starts.
/// </summary>
sealed class ChartMaker(ChartLevel level, Score score, double playSeconds, IChance chance)
{
    /// <summary>The first foe hops so many beats before he can be struck.</summary>
    const int BeatsToListen = 8;
    const double FadeSeconds = 2,
        BeatsToLeave = 1.5;
    const double QuickFromSeconds = 25,
        QuickPauseSeconds = 4,
        QuickGapBeats = 4;

    /// <summary>
    /// Skeletons begin after this part of a song. So they do in the game, for charts that don't name them.
    /// </summary>
    const double SkeletonFromPart = 0.25;

    static readonly string[] _lanes = ["Up", "Right", "Down", "Left"];

    readonly double _beatSeconds = 60 / score.tempo;
    readonly int _beatsPerBar = score.beatsPerBar;
    readonly double[][] _bars = level.BarsOf(score.beatsPerBar);

    /// <summary>When something begins to sound. Nobody comes when nothing does.</summary>
    readonly HashSet<double> _heard = [.. score.notes.Select(note => Math.Round(note.Start, 3))];

    /// <summary>The last foe falls with the last chord.</summary>
    readonly double _lastChord = score.notes.Max(note => note.Start);
    readonly ILookup<double, Played> _led = score.Led.ToLookup(note => Math.Round(note.Start, 3));

    /// <summary>The tones of the parts that lead, from the highest on.</summary>
    readonly List<int> _tones = [.. score.Led.Select(note => note.Pitch).Distinct().OrderDescending()];
    readonly List<Made> _notes = [];

    /// <param name="content">The folder with all content.</param>
    /// <param name="songs">
    /// The ids of those whose charts are made anew. In all others players have records, which fit only the old charts.
    /// </param>
    public static int Run(string content, string[] songs)
    {
        using JsonDocument settings = JsonDocument.Parse(
            File.ReadAllText(Path.Combine(content, "festival", "moon-collect.json"))
        );
        string folder = Directory.CreateDirectory(Path.Combine(content, "festival", "charts")).FullName;
        JsonElement[] known = [.. settings.RootElement.GetProperty("songs").EnumerateArray()];
        if (songs.Except(known.Select(IdOf)).FirstOrDefault() is { } stranger)
            throw new FormatException($"No song is called \"{stranger}\".");
        int made = 0;
        foreach (JsonElement song in known.Where(one => songs.Contains(IdOf(one))))
        foreach (JsonElement difficulty in song.GetProperty("difficulties").EnumerateArray())
        {
            made++;
            // "prison-3" is made for song-prison.track.
            string chart =
                    difficulty.GetProperty("chart").GetString()
                    ?? throw new FormatException("A difficulty needs its chart."),
                track = "song-" + chart[..chart.LastIndexOf('-')];
            var score = new Score(File.ReadAllLines(Path.Combine(content, "music", track + ".track")));
            var maker = new ChartMaker(
                ChartLevel.Of(difficulty.GetProperty("level").GetInt32()),
                score,
                song.GetProperty("playbackEndSeconds").GetDouble(),
                new SeededChance(made)
            );
            File.WriteAllText(Path.Combine(folder, chart + ".json"), maker.Write("music/" + track));
        }
        Console.WriteLine($"Charts: {made}");
        return 0;

        static string? IdOf(JsonElement song) => song.GetProperty("songId").GetString();
    }

    public string Write(string song)
    {
        Place();
        if (level.hasQuickOnes)
            MakeQuick();
        if (level.skeletonPauseSeconds is { } pause)
            MakeSkeletons(pause);
        var text = new StringBuilder();
        text.Append(
            CultureInfo.InvariantCulture,
            $"{{\n  \"song\": \"{song}\",\n  \"approximateBpm\": {score.tempo},\n"
        );
        if (level.skeletonPauseSeconds is not null)
            text.Append("  \"authoredEnemyRoles\": true,\n");
        text.Append("  \"notes\": [\n");
        WriteBars(text, _notes.Select(note => (note.Beat, $"\"{note}\"")), _beatsPerBar);
        text.Append("  ],\n  \"beatTimes\": [\n");
        WriteBars(
            text,
            Enumerable
                .Range(0, (int)score.beats)
                .Select(beat =>
                    ((double)beat, (beat * _beatSeconds).ToString("0.#####", CultureInfo.InvariantCulture))
                ),
            _beatsPerBar * 2
        );
        return text.Append("  ]\n}\n").ToString();
    }

    static void WriteBars(StringBuilder text, IEnumerable<(double Beat, string Text)> all, int beats) =>
        text.AppendJoin(
                ",\n",
                all.GroupBy(one => (int)one.Beat / beats)
                    .Select(bar => "    " + string.Join(", ", bar.Select(one => one.Text)))
            )
            .Append('\n');

    void Place()
    {
        int turn = 1,
            firstBar = (BeatsToListen + _beatsPerBar - 1) / _beatsPerBar;
        int[] phrase = [];
        for (int bar = 0; ; bar++)
        {
            int inPhrase = bar % ChartLevel.BarsPerPhrase;
            if (inPhrase == 0)
            {
                phrase = NewPhrase(_notes is [.., Made last] ? last.Lane : 0);
                turn = -turn;
            }
            foreach (double inBar in _bars[inPhrase])
            {
                double beat = (firstBar + bar) * _beatsPerBar + inBar;
                if (IsTooLate(beat))
                    return;
                if (_heard.Contains(beat))
                    _notes.Add(new(beat, LedLane(beat, LaneAt(phrase, inPhrase, inBar, turn))));
            }
        }
    }

    bool IsTooLate(double beat) =>
        beat > _lastChord || (beat + BeatsToLeave) * _beatSeconds >= playSeconds - FadeSeconds;

    /// <summary>A drum that leads calls foes from its own side, and a tune has a lane for each of its tones.</summary>
    /// <param name="usual">The lane if nobody leads, or two do at once.</param>
    int LedLane(double beat, int usual)
    {
        if (_tones.Count == 0)
            return usual;
        int lane = usual;
        if (_led[beat].ToArray() is [var note])
        {
            int side = Array.IndexOf(_lanes, note.Part.pan < 0 ? "Left" : "Right");
            lane = note.Part.isDrum ? side : _tones.IndexOf(note.Pitch) % _lanes.Length;
        }
        // Half a beat behind another one he would tread on his heels.
        while (_notes.Exists(other => other.Lane == lane && beat - other.Beat < 1))
            lane = (lane + 1) % _lanes.Length;
        return lane;
    }

    /// <param name="lanes">Those of the first two bars of the phrase.</param>
    /// <param name="bar">The bar of the phrase, from 0.</param>
    /// <param name="beat">The beat of the bar, from 0.</param>
    /// <param name="turn">Which way round a roll goes: 1 or -1.</param>
    int LaneAt(int[] lanes, int bar, double beat, int turn)
    {
        bool isLast = bar == ChartLevel.BarsPerPhrase - 1;
        int start = bar % 2 * _beatsPerBar,
            lane = lanes[start + (int)beat];
        if (level.endsInRoll && isLast && beat <= 2)
            lane = lanes[start] + (int)(beat * 2) * turn + _lanes.Length;
        // The last two bars repeat the first two from the other side, so a player who listens knows what comes.
        if (bar >= 2)
            lane += 2;
        if (level.turnsBack && isLast && beat >= 2)
            lane += 2;
        return lane % _lanes.Length;
    }

    /// <summary>The lanes of two bars, beat by beat.</summary>
    /// <param name="before">The lane on which the phrase before has ended.</param>
    int[] NewPhrase(int before)
    {
        var lanes = new int[_beatsPerBar * 2];
        int lane = before;
        for (int beat = 0; beat < lanes.Length; beat++)
        {
            lane = (lane + StepTo(beat)) % _lanes.Length;
            lanes[beat] = lane;
        }
        return lanes;
    }

    /// <summary>How many lanes further the next foe comes.</summary>
    int StepTo(int beat)
    {
        if (level.isForBeginners && beat > 0)
            return beat == _beatsPerBar ? 1 + 2 * chance.Next(0, 2) : 0;
        if (beat % 2 == 1 && chance.Next(0, 4) == 0)
            return 0;
        return chance.Next(1, _lanes.Length);
    }

    void MakeQuick()
    {
        double next = QuickFromSeconds;
        for (int i = 0; i < _notes.Count; i++)
        {
            // A quick foe would run into a slow one that is on its lane already.
            if (_notes[i].Beat * _beatSeconds < next || GapBehind(i) < QuickGapBeats)
                continue;
            _notes[i] = _notes[i] with { IsQuick = true };
            next = _notes[i].Beat * _beatSeconds + QuickPauseSeconds;
        }
    }

    void MakeSkeletons(double pauseSeconds)
    {
        double next = score.beats * _beatSeconds * SkeletonFromPart;
        // The beats that everybody hears: half a bar of four or six, and the first of one that limps.
        int strong = _beatsPerBar % 2 == 0 ? _beatsPerBar / 2 : _beatsPerBar;
        for (int i = 0; i < _notes.Count - 1; i++)
        {
            double beat = _notes[i].Beat,
                untilNext = _notes[i + 1].Beat - beat;
            // A skeleton waits for half a beat, and nothing else may be struck then.
            bool hasRoom = GapBehind(i) >= 1.5 && untilNext >= 1;
            if (!hasRoom || beat % strong != 0 || beat * _beatSeconds < next)
                continue;
            if (untilNext < 2)
            {
                if (level.nextToSkeleton == ChartLevel.Neighbour.KeepsItAway)
                    continue;
                if (level.nextToSkeleton == ChartLevel.Neighbour.MakesRoom)
                    _notes.RemoveAt(i + 1);
            }
            _notes[i] = _notes[i] with { IsSkeleton = true };
            next = beat * _beatSeconds + pauseSeconds;
        }
    }

    /// <summary>Beats until the next one on the same lane.</summary>
    double GapBehind(int note)
    {
        int next = _notes.FindIndex(note + 1, other => other.Lane == _notes[note].Lane);
        return next < 0 ? double.MaxValue : _notes[next].Beat - _notes[note].Beat;
    }

    readonly record struct Made(double Beat, int Lane, bool IsQuick = false, bool IsSkeleton = false)
    {
        public override string ToString() =>
            string.Create(
                CultureInfo.InvariantCulture,
                $"{Beat} {_lanes[Lane]}{(IsQuick ? " fast" : "")}{(IsSkeleton ? " double" : "")}"
            );
    }
}
