/// <summary>Makes the files of all effects, and the index that the game reads.</summary>
static class EffectBake
{
    /// <summary>A sound by the name that its file gets, with the family that it lies in.</summary>
    sealed record Member(string Name, SoundRecipe Recipe, SoundFamily Family, string FamilyName, double Loudness);

    /// <summary>
    /// The order matters: the old index is read before any sound is compared with it, and the new
    /// one is written when all files are there. If a sound fails, the old index stays.
    /// </summary>
    public static (int All, int Made) Run(SoundFolder folder, string output, string program)
    {
        var files = new BakedFiles<BakedSound>(output, ".wav");
        files.Read();
        // All threads of the query below share this one.
        var synthesiser = new Synthesiser(folder.parts);
        // A recipe holds only the names of the parts it uses, so the text of all parts goes into
        // each hash. A change to one part makes every effect anew.
        string shared = program + SoundFolder.TextOf(folder.parts);
        int made = 0;
        Member[] sounds = [.. folder.families.SelectMany(static family => Members(family.Name, family.Family))];
        // The name is both the file's and the key in the index, so two sounds of one name would
        // write to the same file at the same time.
        if (sounds.GroupBy(static sound => sound.Name).FirstOrDefault(static same => same.Count() > 1) is { } twice)
            throw new FormatException(
                $"content/sounds: {twice.Key} is in {string.Join(" and in ", twice.Select(sound => sound.FamilyName))}."
            );
        KeyValuePair<string, BakedSound>[] index =
        [
            .. sounds
                .AsParallel()
                .AsOrdered()
                .Select(sound =>
                {
                    // The family's play settings are left out because they don't change the
                    // samples. Entry reads them on each run, so a new volume there reaches the
                    // index without a new file.
                    string hash = SoundFolder.Hash(
                        shared,
                        SoundFolder.TextOf(sound.Recipe),
                        SoundFolder.TextOf(sound.Family.voice),
                        SoundFolder.TextOf(sound.Loudness)
                    );
                    // Only the length is taken from the old entry, as nothing but rendering can
                    // tell it.
                    double? seconds = files.Unchanged(sound.Name, hash)?.Seconds;
                    if (seconds is null)
                    {
                        seconds = Make(sound, synthesiser, files.MakePlace(sound.Name));
                        // Several threads count here, and a plain ++ could lose some.
                        Interlocked.Increment(ref made);
                    }
                    return KeyValuePair.Create(sound.Name, Entry(sound, seconds.Value, hash));
                }),
        ];
        files.Write(index);
        return (index.Length, made);
    }

    /// <summary>
    /// The sounds of a family that get a file. A family without a loudness has none. An effect is named by what plays
    /// it, a voice also by who speaks.
    /// </summary>
    static IEnumerable<Member> Members(string familyName, SoundFamily family)
    {
        // A family "voices/king" gives "king/", so its sound "hello" is named "king/hello" and
        // lies in a folder below; a family without a slash adds nothing. Families that end alike
        // can clash, which Run checks.
        string speaker = familyName.Contains('/') ? familyName[(familyName.LastIndexOf('/') + 1)..] + "/" : "";
        return family.loudness is { } loudness
            ? family.sounds.Select(sound => new Member(
                speaker + sound.Key,
                sound.Value,
                family,
                familyName,
                loudness + sound.Value.louder
            ))
            : [];
    }

    /// <summary>Writes a sound's file and returns how many seconds it lasts.</summary>
    static double Make(Member sound, Synthesiser synthesiser, string file)
    {
        const float Heard = 1e-5f;
        float[] samples = synthesiser.Render(sound.Recipe, sound.Family.voice);
        // This must come before Finish, which looks for the first sample above a part of the
        // loudest and finds none in pure silence.
        if (!samples.Any(static sample => Math.Abs(sample) > Heard))
            throw new FormatException($"content/sounds/{sound.FamilyName}.json: {sound.Name} is silent.");
        samples = Mastering.Finish(samples, sound.Loudness);
        using FileStream wav = File.Create(file);
        WavFile.Write(wav, samples);
        // Counted after Finish has cut the silence off. Without the cast this would be a division
        // of whole numbers.
        return Math.Round((double)samples.Length / Synthesiser.Rate, 3);
    }

    static BakedSound Entry(Member sound, double seconds, string hash)
    {
        // The sound's own setting wins, then the family's, then the default: volumes of 0.5 and
        // 0.8 give 0.5, and none at all gives 1. A 0 or false that is written down counts as set,
        // since only null is passed over.
        PlaySettings own = sound.Recipe.play ?? new(),
            usual = sound.Family.play;
        return new()
        {
            Family = sound.FamilyName,
            Seconds = seconds,
            Channel = own.channel ?? usual.channel ?? "SFX",
            Volume = own.volume ?? usual.volume ?? 1,
            PitchVariance = own.pitchVariance ?? usual.pitchVariance ?? 0,
            MaxPolyphony = own.maxPolyphony ?? usual.maxPolyphony ?? 0,
            MinRetriggerInterval = own.minRetriggerInterval ?? usual.minRetriggerInterval ?? 0,
            SpatialBlend = own.spatialBlend ?? usual.spatialBlend ?? 0,
            RisesInRow = own.risesInRow ?? usual.risesInRow ?? false,
            Hash = hash,
        };
    }
}
