@echo off
rem Read by play.cmd and test.cmd: says what to install, and fetches the fonts.
where dotnet >nul 2>nul
if errorlevel 1 (
    echo Sunmere needs the .NET 10 SDK: install it from https://dotnet.microsoft.com/download and start this again.
    exit /b 1
)
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
call "%~dp0..\content\fonts\restore.cmd"
exit /b 0
