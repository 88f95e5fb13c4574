// Plays and saves without a window and ends with one line of JSON. What it can do:
return args switch
{
    ["--kills", string times] => Kills.Run(int.Parse(times)),
    ["--saves", string times] => SaveTimes.Run(int.Parse(times)),
    ["--saves-of", string folder, string times] => SaveTimes.Measure(folder, int.Parse(times)),
    ["--save", string folder] => Kills.SaveUntilKilled(folder),
    _ => Explain(),
};

static int Explain()
{
    Console.Error.WriteLine("""
        --kills N      kills a game that saves without pause N times, and looks for its save each time
        --save FOLDER  is that game
        --saves N      measures how long N late-game saves keep the game waiting
        """);
    return 2;
}
