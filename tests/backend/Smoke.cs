namespace Backend.Tests;

public class Smoke { [Fact] public void Runs() { } }
