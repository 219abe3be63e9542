/*
 * Passes if the test runner can load and run this assembly.
 */
namespace Stagix.Tests;
public class Smoke { [Fact] public void Runs() => Assert.True(true); }
