/// <summary>Turns recipes into samples. The same recipe always gives the same samples.</summary>
sealed class Synthesiser(IReadOnlyDictionary<string, SoundRecipe> sounds)
{
    public const int Rate = 48000;

    // Each layer has chance of its own, so that a new one leaves the others as they were. The numbers mean nothing, but
    // with other ones all sounds would change a little.
    const int FirstSeed = 17,
        SeedStep = 7919;

    /// <summary>How far a layer that is fully loose may miss its pitch, each time that it sounds.</summary>
    const int LooseHalfTones = 4;

    /// <summary>How many times its own size a sound is pushed against its ceiling by a drive of 1.</summary>
    const int FullDrive = 12;

    /// <param name="tune">Times every pitch: 1 for an effect, the frequency of the note for an instrument.</param>
    /// <param name="heldSeconds">How long the note of an instrument is held.</param>
    public float[] Render(SoundRecipe recipe, Throat throat, double tune = 1, double? heldSeconds = null)
    {
        var sound = new float[0];
        for (int index = 0; index < recipe.layers.Length; index++)
        {
            Layer layer = recipe.layers[index];
            var random = new Random(index * SeedStep + FirstSeed);
            for (int time = 0; time < layer.times; time++)
            {
                double loose = (random.NextDouble() * 2 - 1) * layer.loose;
                double bent = tune * Math.Pow(2, (layer.shift + layer.step * time + loose * LooseHalfTones) / 12);
                float[] one = Source(layer, throat, bent, heldSeconds, random);
                int start = (int)(Math.Max(0, layer.at + layer.every * (time + (time == 0 ? 0 : loose))) * Rate);
                if (sound.Length < start + one.Length)
                    Array.Resize(ref sound, start + one.Length);
                float gain = layer.gain * MathF.Pow(layer.less, time);
                for (int i = 0; i < one.Length; i++)
                    sound[start + i] += one[i] * gain;
            }
        }
        if (recipe.room > 0)
            sound = Room.Around(sound, recipe.room, recipe.wet);
        if (recipe.backwards)
            Array.Reverse(sound);
        return sound;
    }

    float[] Source(Layer layer, Throat throat, double tune, double? held, Random random)
    {
        float[] sound = layer.use is { } other
            ? Render(sounds[other], throat, tune, held)
            : Make(layer, throat, tune, held, random);
        Filter.Run(sound, layer.band, Filter.Pass.Band, layer.narrow);
        Filter.Run(sound, layer.high, Filter.Pass.High, layer.narrow);
        Filter.Run(sound, layer.low, Filter.Pass.Low, layer.narrow);
        Drive(sound, layer.drive);
        if (layer.shake > 0)
            Shake(sound, layer);
        if (layer.backwards)
            Array.Reverse(sound);
        return sound;
    }

    static float[] Make(Layer layer, Throat throat, double tune, double? held, Random random)
    {
        var sound = new float[(int)(Length(layer, held) * Rate) + 1];
        Sources.Fill(
            sound,
            layer,
            Pitch(layer, sound.Length, layer.make == "voice" ? tune * throat.pitch : tune),
            throat,
            random
        );
        Shape(sound, layer, held);
        return sound;
    }

    static double Length(Layer layer, double? held)
    {
        double alone = layer.attack + layer.hold + layer.fade;
        if (held is not { } seconds)
            return alone;
        if (layer.sustain > 0)
            return seconds + layer.release;
        return layer.release > 0 ? Math.Min(alone, seconds + layer.release) : alone;
    }

    static float[] Pitch(Layer layer, int samples, double tune)
    {
        // Singers and strings begin straight.
        const double VibratoInSeconds = 0.3;
        float[] pitch = (layer.pitch ?? new Curve("1")).Over(samples);
        for (int i = 0; i < samples; i++)
        {
            double wave = 1;
            if (layer.vibrato != 0)
            {
                double sway = Math.Sin(2 * Math.PI * layer.vibratoRate * i / Rate),
                    begun = Math.Min(1, i / (VibratoInSeconds * Rate));
                wave = Math.Pow(2, layer.vibrato / 12 * sway * begun);
            }
            pitch[i] = (float)(pitch[i] * tune * wave);
        }
        return pitch;
    }

    /// <summary>Attack, hold and fade; a note that is held stays at its sustained level until it is let go.</summary>
    static void Shape(Span<float> sound, Layer layer, double? held)
    {
        // A sound fades down to a thousandth, which nobody hears.
        const double FadeTo = -6.9;
        // A note that was let go falls below a hundredth before it ends.
        const double ReleaseTo = -5;
        const double EndSeconds = 0.01,
            EndPart = 0.3;
        bool sustained = held is not null && layer.sustain > 0;
        double fall = Sources.Rings(layer) ? 0 : FadeTo / (layer.fade * Rate);
        double full = (layer.attack + layer.hold) * Rate;
        for (int i = 0; i < sound.Length; i++)
        {
            double level = i < layer.attack * Rate ? i / (layer.attack * Rate) : 1;
            if (i > full)
                level = Math.Exp((i - full) * fall);
            if (sustained && i > layer.attack * Rate)
                level = layer.sustain + (1 - layer.sustain) * level;
            if (held is { } seconds && layer.release > 0 && i > seconds * Rate)
                level *= Math.Exp(ReleaseTo * (i - seconds * Rate) / (layer.release * Rate));
            // The last part goes to nothing in a straight line, or the end would click.
            double left = (sound.Length - i) / Math.Min(EndSeconds * Rate, sound.Length * EndPart);
            sound[i] *= (float)(level * Math.Min(1, left));
        }
    }

    /// <summary>Softer and louder in turn.</summary>
    static void Shake(Span<float> sound, Layer layer)
    {
        float[] rates = (layer.shakeRate ?? new Curve("8")).Over(sound.Length);
        double phase = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            phase += rates[i] / Rate;
            sound[i] *= 1 - layer.shake * (float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * phase));
        }
    }

    /// <summary>Pushes it against its own ceiling, as an amplifier that is too loud.</summary>
    static void Drive(Span<float> sound, float drive)
    {
        if (drive <= 0)
            return;
        float most = 1e-6f;
        foreach (float sample in sound)
            most = Math.Max(most, Math.Abs(sample));
        float push = (1 + drive * FullDrive) / most;
        foreach (ref float sample in sound)
            sample = MathF.Tanh(sample * push) * most;
    }
}
