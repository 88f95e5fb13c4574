// Plays and saves without a window and ends with one line of JSON. What it can do:
return args switch
{
    ["--kills", string times] => Kills.Run(int.Parse(times)),
    ["--save", string folder] => Kills.SaveUntilKilled(folder),
    _ => Explain(),
};

static int Explain()
{
    Console.Error.WriteLine("""
        --kills N      kills a game that saves without pause N times, and looks for its save each time
        --save FOLDER  is that game
        """);
    return 2;
}
